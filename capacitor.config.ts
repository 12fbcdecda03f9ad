// The configuration of Capacitor, which builds the phone app. docs/phone/README.md says what else the phone app needs.

/**
 * The page that Android devices show if their web view is too old. An iPhone would show this page whenever one page
 * load interrupts another, so only `npx cap sync android` sets it.
 */
const errorPath = process.argv.includes('android') ? 'old-web-view.html' : undefined;

export default {
  appId: 'ru.tavrinbot.app',
  appName: 'Tavrin',
  webDir: 'build/client',
  server: { errorPath },
  // Older web views can't run the client, and show `errorPath`.
  android: { minWebViewVersion: 111 },
  // The session's cookie belongs to another host than the pages. An iPhone accepts such a cookie only if Info.plist
  // lists the host in WKAppBoundDomains, and with that list, Capacitor needs this setting.
  ios: { limitsNavigationsToAppBoundDomains: true },
  plugins: {
    // Makes room for the keyboard. The edge-to-edge plugin handles the size and colour of the system's bars.
    SystemBars: { insetsHandling: 'native', initialViewportFitValueHint: 'cover' },
    // Facebook is off, because we don't offer a sign-in with it, and its code would add an advertising id to the app.
    SocialLogin: { providers: { google: true, facebook: false } },
  },
};

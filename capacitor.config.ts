// The configuration of Capacitor, which builds the phone app. docs/phone/README.md says what else the phone app needs.

/**
 * The page for Android devices whose browser is too old. An iPhone would also show it when one page load interrupts
 * another, so only `npx cap sync android` sets it.
 */
const errorPath = process.argv.includes('android') ? 'old-web-view.html' : undefined;

export default {
  appId: 'ru.tavrinbot.app',
  appName: 'Tavrin',
  webDir: 'build/client',
  server: { errorPath },
  // Older web views can't run the client, and show `errorPath`.
  android: { minWebViewVersion: 111 },
  // Needed with WKAppBoundDomains, because the session's cookie belongs to another host than the pages.
  ios: { limitsNavigationsToAppBoundDomains: true },
  plugins: {
    // Makes room for the keyboard. The edge-to-edge plugin handles the size and colour of the system's bars.
    SystemBars: { insetsHandling: 'native', initialViewportFitValueHint: 'cover' },
    // Off, because we don't offer a sign-in with Facebook, and its code would add an advertising id to the app.
    SocialLogin: { providers: { google: true, facebook: false } },
  },
};

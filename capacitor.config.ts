// What Capacitor's commands read to make the phone application's shell. README.md says what else it needs.

/** An iPhone shows this page also when one load overtakes another, so only `npx cap sync android` gets it. */
const errorPath = process.argv.includes('android') ? 'old-web-view.html' : undefined;

export default {
  appId: 'ru.tavrinbot.app',
  appName: 'Tavrin',
  webDir: 'build/client',
  server: { errorPath },
  // Older ones can't read the pages, and show the one above.
  android: { minWebViewVersion: 111 },
  // With WKAppBoundDomains: the session is a cookie of another host than the pages'.
  ios: { limitsNavigationsToAppBoundDomains: true },
  plugins: {
    // Makes room for the keyboard. The bars' room and colour are left to the edge-to-edge plugin.
    SystemBars: { insetsHandling: 'native', initialViewportFitValueHint: 'cover' },
    // Nobody signs in with Facebook, whose part would bring an advertising id along.
    SocialLogin: { providers: { google: true, facebook: false } },
  },
};

import type { Config } from '@react-router/dev/config';

/**
 * Only builds for the phone app set VITE_SITE_URL. They have no pre-rendered pages, because Capacitor serves the same
 * HTML file for each path.
 */
const isForPhone = Boolean(process.env.VITE_SITE_URL);

export default {
  appDirectory: 'pages',
  // The browser tests build the phone app's pages into another folder.
  buildDirectory: process.env.BUILD_FOLDER ?? 'build',
  ssr: false,
  prerender: isForPhone
    ? undefined
    : [
        '/',
        '/chat',
        '/images',
        '/profile',
        '/free-chat',
        '/share',
        '/auth/sign-in',
        '/auth/sign-up',
        '/verify',
        '/404',
        '/500',
      ],
  future: {
    v8_middleware: true,
    v8_splitRouteModules: true,
    v8_viteEnvironmentApi: true,
    v8_passThroughRequests: true,
    v8_trailingSlashAwareDataRequests: true,
  },
} satisfies Config;

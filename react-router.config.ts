import type { Config } from '@react-router/dev/config';

/** Capacitor serves one page for every path, so the phone application's has to fit them all. */
const isForPhone = Boolean(process.env.VITE_SITE_URL);

export default {
  appDirectory: 'pages',
  // The browser tests build the phone application's pages beside the others.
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

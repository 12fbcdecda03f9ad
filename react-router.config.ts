import type { Config } from '@react-router/dev/config';

export default {
  appDirectory: 'pages',
  ssr: false,
  prerender: [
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

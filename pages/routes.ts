/*
 * Maps addresses to the page modules that the router loads.
 */
import { index, type RouteConfig, route } from '@react-router/dev/routes';

/**
 * Route ids default to the file name and must be unique, so the second use of `404.tsx` needs its
 * own.
 */
export default [
  index('index.tsx'),
  route('chat', 'chat.tsx'),
  route('images', 'images.tsx'),
  route('profile', 'profile.tsx'),
  route('free-chat', 'free-chat.tsx'),
  route('share', 'share.tsx'),
  route('s/:token', 'share-link.tsx'),
  route('auth/sign-in', 'sign-in.tsx'),
  route('auth/sign-up', 'sign-up.tsx'),
  route('verify', 'verify.tsx'),
  route('500', '500.tsx'),
  route('404', '404.tsx'),
  route('*', '404.tsx', { id: 'unknown-address' }),
] satisfies RouteConfig;

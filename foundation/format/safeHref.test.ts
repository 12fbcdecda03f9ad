/*
 * Runs each address through both the link check and the picture check, which share the same
 * reading of the text but differ in what they accept. The tables cover addresses that pass both,
 * neither, or just one of them.
 */
import { expect, test } from 'vitest';
import { appConfig } from '~/foundation/config/appConfig';
import { safeHref, safeImageSource } from './safeHref';

// `isOwnSite` reads the configuration at each call, so setting it after the import still works.
Object.assign(appConfig, { SITE_URL: 'https://service.example' });

// Only the surrounding whitespace is removed; upper case stays. The long id passes as a picture
// because it has 18 characters, at least one of them a digit.
test.each([
  ['https://example.com/a?b=1#c', 'https://example.com/a?b=1#c'],
  ['HTTP://EXAMPLE.COM', 'HTTP://EXAMPLE.COM'],
  ['  https://example.com\n', 'https://example.com'],
  ['/api/pictures/17', '/api/pictures/17'],
  ['/api/pictures/0b9c3e0a-7d1f-4c55', '/api/pictures/0b9c3e0a-7d1f-4c55'],
  ['https://service.example/cat.png?size=1', 'https://service.example/cat.png?size=1'],
])('%j can become a link', (address, link) => {
  expect(safeHref(address)).toBe(link);
  expect(safeImageSource(address)).toBe(link);
});

test.each([
  'javascript:alert(1)',
  'JaVaScRiPt:alert(1)',
  ' \u0001javascript:alert(1)',
  'java\tscript:alert(1)',
  'java\nscript:alert(1)',
  'javascript&colon;alert(1)',
  '&#106;avascript:alert(1)',
  'javascript://example.com/%0aalert(1)',
  'vbscript:x',
  'data:text/html,<script>alert(1)</script>',
  'data:image/svg+xml,<svg onload="alert(1)">',
  'data:image/svg+xml;x=data:image/png;,',
  'data:image/pngx,1',
  'file:///etc/passwd',
  '//evil.example',
  '/\\evil.example',
  '/\t/evil.example',
  '\\\\evil.example',
  'https:evil.example',
  'https:\\\\evil.example',
  'https://',
  'https://a b/',
  'evil.example',
  '#top',
  '',
  null,
  undefined,
  { toString: () => 'https://example.com' },
])('%j cannot become a link', (address) => {
  expect(safeHref(address)).toBeUndefined();
  expect(safeImageSource(address)).toBeUndefined();
});

// Only the path counts, so `.png` in the query doesn't help, and `oauth2` is shorter than 16
// characters. Host names are compared without port or case.
test.each([
  '/',
  '/chat?chat_id=1',
  '/api/user/leave-user?x=.png#.png',
  '/api/user/leave%2Duser',
  '/api/vk/oauth2',
  'https://Service.example:443/api/user/leave-user',
])('%j can become a link, but no picture, because the request could change data', (address) => {
  expect(safeHref(address)).toBe(address);
  expect(safeImageSource(address)).toBeUndefined();
});

test.each(['blob:https://example.com/1', 'data:image/png;base64,AA==', 'DATA:image/webp;base64,AA=='])(
  '%j may be a picture but no link',
  (address) => {
    expect(safeImageSource(address)).toBe(address);
    expect(safeHref(address)).toBeUndefined();
  },
);

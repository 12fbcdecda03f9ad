/*
 * Runs `safeNewsPicture` on addresses of the service's own site, of another site and of no usable
 * kind.
 */
import { expect, test } from 'vitest';
import { appConfig } from '~/foundation/config/appConfig';
import { safeNewsPicture } from './newsPicture';

Object.assign(appConfig, { SITE_URL: 'https://service.example' });

// On the own host only the path's ending counts, not `.png` in the query or hash. Capitals and
// port 443 don't hide that host.
test.each([
  ['https://blog.example/pictures/17', true],
  ['https://service.example/news/cover.JPG?size=1', true],
  ['/api/news/folders/cover.svg', true],
  ['/api/user/leave-user', false],
  ['/api/user/leave-user?x=.png#.png', false],
  ['https://Service.example:443/api/user/leave%2Duser', false],
  ['javascript:alert(1)', false],
  [undefined, false],
])('the news show a picture from %j: %s', (address, isShown) => {
  expect(safeNewsPicture(address)).toBe(isShown ? address : undefined);
});

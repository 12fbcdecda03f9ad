/*
 * Checks with a table of addresses that `routeForOpenedAddress` turns links of the application and
 * of the site into local routes, or returns null for text that isn't a URL.
 */
import { expect, it } from 'vitest';
import { routeForOpenedAddress } from './deepLinks';

// The share link with a query keeps only its token. An empty token leaves "/s/" as it is, and
// "/application" doesn't match the prefix "/app/".
it.each([
  ['ru.tavrinbot.app://chat?chat_id=5', '/chat?chat_id=5'],
  ['https://tavrin.example/profile?tab=settings', '/profile?tab=settings'],
  ['https://tavrin.example/app/profile?tab=settings', '/profile?tab=settings'],
  ['https://tavrin.example/s/abc', '/share?token=abc'],
  ['https://tavrin.example/app/s/abc?from=mail', '/share?token=abc'],
  ['https://tavrin.example/s/', '/s/'],
  ['https://tavrin.example/application', '/application'],
  ['no address', null],
  // Each of these would leave the application if its path were used as it stands.
  ['ru.tavrinbot.app:////evil.example/x', '/evil.example/x'],
  ['ru.tavrinbot.app://\\\\evil.example', '/evil.example'],
  ['ru.tavrinbot.app://\t/evil.example', '/evil.example'],
  ['https://tavrin.example//evil.example/', '/evil.example/'],
  ['https://tavrin.example/app//evil.example/', '/evil.example/'],
])('%j opens %j', (address, route) => {
  expect(routeForOpenedAddress(address)).toBe(route);
});

/*
 * Checks that secrets disappear from a single address and from all texts nested in an event, while
 * everything else comes out unchanged.
 */
import { expect, test } from 'vitest';
import { stripAddressSecrets, stripAddressSecretsDeep } from './stripAddressSecrets';

// Harmless pairs are kept as text, so "a%20b" isn't encoded anew. Keys are compared decoded and in
// lower case, which is why "TOKEN", "%74oken" and a bare "token" are all removed.
test.each([
  ['/chat?chat_id=1&utm_source=a%20b', '/chat?chat_id=1&utm_source=a%20b'],
  ['https://x.example/share?token=t', 'https://x.example/share'],
  ['/auth/sign-up?connectBusiness=t&utm_source=ads&email=a@b.c', '/auth/sign-up?utm_source=ads'],
  ['/auth/sign-up?code=1&device_id=2&state=3&mode=4', '/auth/sign-up?mode=4'],
  ['/share?TOKEN=1&%74oken=2&token', '/share'],
  ['https://x.example/s/secret/?a=1', 'https://x.example/s/?a=1'],
  ['/chat#tgWebAppData=secret', '/chat'],
  ['/chat?chat_id=-5&image_url=https%3A%2F%2Fx.example%2Fp.png%3Fa%3D1&button_id=2', '/chat?chat_id=-5&button_id=2'],
  ['/chat?url=https://x.example/p.png&prompt=My+son&chat_id=-2', '/chat?chat_id=-2'],
  ['', ''],
])('%j is sent as %j', (address, safe) => {
  expect(stripAddressSecrets(address)).toBe(safe);
});

test('secrets are removed from addresses anywhere in an event', () => {
  const time = new Date();
  // The property named `token` keeps its value, because only addresses inside texts are cleaned,
  // not properties by their names. In the stack, ":10:3" goes with the query, but the closing
  // bracket stays. The `Date` isn't a plain object, so it is returned as it is.
  const event = {
    time,
    properties: { token: 'project key', $current_url: 'https://x.example/share?token=t', $pathname: '/s/t' },
    $set_once: { $initial_current_url: "https://x.example/?code=1&prompt=Ann's%20son%20(five)%20asleep" },
    $referrer: 'capacitor://localhost/share?token=t',
    list: [{ stack: 'Error: x\n  at run (https://x.example/share?token=t:10:3)' }, 5, null],
  };
  expect(stripAddressSecretsDeep(event)).toEqual({
    time,
    properties: { token: 'project key', $current_url: 'https://x.example/share', $pathname: '/s/' },
    $set_once: { $initial_current_url: 'https://x.example/' },
    $referrer: 'capacitor://localhost/share',
    list: [{ stack: 'Error: x\n  at run (https://x.example/share)' }, 5, null],
  });
});

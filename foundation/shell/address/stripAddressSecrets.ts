// Addresses that leave for analytics. Ours can carry secrets that sign somebody in or open a private chat, and what
// somebody makes pictures of.

const SECRET_KEYS = new Set([
  'token',
  'connectbusiness',
  'email',
  'password',
  'code',
  'state',
  'device_id',
  'promocode',
  'access_token',
  'id_token',
  'credential',
  'hash', // Telegram's signature
  'url',
  'image_url',
  'prompt',
]);

/** The address without its secrets and without its fragment; by default the page's own. */
export function stripAddressSecrets(address: string = window.location.href): string {
  const [beforeFragment = ''] = address.split('#', 1);
  const queryStart = beforeFragment.indexOf('?');
  const path = queryStart === -1 ? beforeFragment : beforeFragment.slice(0, queryStart);
  const query = queryStart === -1 ? '' : beforeFragment.slice(queryStart + 1);

  const harmless = query.split('&').filter((pair) => pair !== '' && !isSecret(pair));
  // A link to a shared chat holds its token in the path.
  return path.replace(/\/s\/.*$/, '/s/') + (harmless.length > 0 ? `?${harmless.join('&')}` : '');
}

function isSecret(pair: string): boolean {
  const [key = ''] = new URLSearchParams(pair).keys();
  return SECRET_KEYS.has(key.toLowerCase());
}

/** The same value with every address in it made safe, however deep it lies and also within longer texts. */
export function stripAddressSecretsDeep<Value>(value: Value): Value;
export function stripAddressSecretsDeep(value: unknown): unknown {
  if (typeof value === 'string') {
    return value.startsWith('/')
      ? stripAddressSecrets(value)
      : // An iPhone's pages have a scheme of their own. Brackets and apostrophes can stand in an address, but the last one
        // closes what is around it.
        value.replace(/:\/\/[^\s"<>]*[^\s"<>')]/g, (address) => stripAddressSecrets(address));
  }
  if (Array.isArray(value)) return value.map((item) => stripAddressSecretsDeep(item));
  if (value === null || typeof value !== 'object' || Object.getPrototypeOf(value) !== Object.prototype) return value;
  return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, stripAddressSecretsDeep(item)]));
}

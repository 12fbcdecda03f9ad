// Removes secrets from the addresses that are sent to analytics. Our addresses can contain tokens that sign a user in
// or open a private chat, and prompts for pictures.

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

/** Returns the address without secrets and without its fragment. The default is the page's own address. */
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

/**
 * Returns a copy of the value in which `stripAddressSecrets` has cleaned all addresses, at any depth and also within
 * longer texts.
 */
export function stripAddressSecretsDeep<Value>(value: Value): Value;
export function stripAddressSecretsDeep(value: unknown): unknown {
  if (typeof value === 'string') {
    // Finds addresses with any scheme, not only "https", because the iPhone app's pages have a scheme of their own. An
    // address in a longer text can contain brackets and apostrophes. But a closing bracket or an apostrophe at the end
    // belongs to the text around the address.
    return value.startsWith('/')
      ? stripAddressSecrets(value)
      : value.replace(/:\/\/[^\s"<>]*[^\s"<>')]/g, (address) => stripAddressSecrets(address));
  }
  if (Array.isArray(value)) return value.map((item) => stripAddressSecretsDeep(item));
  if (value === null || typeof value !== 'object' || Object.getPrototypeOf(value) !== Object.prototype) return value;
  return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, stripAddressSecretsDeep(item)]));
}

// The page on which a gift was paid for leads back with its code, also to a browser in which nobody is signed in.
import { useEffect } from 'react';
import { useSearchParams } from 'react-router';
import { PROMO_CODE_PARAM } from '~/foundation/config/queryKeys';
import { setQueryParams } from '~/foundation/shell/address/address';
import { keepArrivedGiftCode } from './giftCode';

/**
 * Anybody can write a link: one code comes of it, never a list, a letter or an address. A signed token has dots, too, but
 * what follows the last one is longer than any site's ending.
 */
const isCode = (text: string): boolean => text.length <= 1000 && /^(?:[\w+/=.-]*\.[\w+=-]{25,}|[\w+/=-]+)$/.test(text);

/**
 * Moves the code from the address to where the chat looks for it. Mounted once, at the root, and never late: the guard may
 * lead to another address at once.
 */
export function GiftCodeReader(): null {
  const [query] = useSearchParams();
  const code = query.get(PROMO_CODE_PARAM);

  useEffect(() => {
    if (!code) return;
    // The address keeps it until it is written down.
    const kept = isCode(code) ? keepArrivedGiftCode(code) : Promise.resolve();
    void kept.then(() => setQueryParams({ [PROMO_CODE_PARAM]: null }));
  }, [code]);

  return null;
}

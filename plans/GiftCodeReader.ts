// Reads a gift's code from the address. The payment page sends the buyer back with the code, possibly to a browser in
// which nobody is signed in.
import { useEffect } from 'react';
import { useSearchParams } from 'react-router';
import { PROMO_CODE_PARAM } from '~/foundation/config/queryKeys';
import { setQueryParams } from '~/foundation/shell/address/address';
import { keepArrivedGiftCode } from './giftCode';

/**
 * Tells whether a text can be a gift code. Anybody can write a link with any text, and the chat page would show this
 * text in a dialog. So sentences and URLs are refused, because they could deceive the user. A code can be a signed
 * token, which contains dots like a URL, but the part after its last dot is longer than any top-level domain.
 */
const isCode = (text: string): boolean => text.length <= 1000 && /^(?:[\w+/=.-]*\.[\w+=-]{25,}|[\w+/=-]+)$/.test(text);

/**
 * Moves the code from the address into the storage, where the chat page finds it. Mounted at the root, because the user
 * may be sent to another page at once, and the code would be lost with the address.
 */
export function GiftCodeReader(): null {
  const [query] = useSearchParams();
  const code = query.get(PROMO_CODE_PARAM);

  useEffect(() => {
    if (!code) return;
    // The code stays in the address until it is stored, so that a reload doesn't lose it.
    const kept = isCode(code) ? keepArrivedGiftCode(code) : Promise.resolve();
    void kept.then(() => setQueryParams({ [PROMO_CODE_PARAM]: null }));
  }, [code]);

  return null;
}

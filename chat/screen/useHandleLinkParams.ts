// Handles the parameters of the address that only matter when the page opens.
import { useEffect } from 'react';
import { DEFAULT_FILTER_PARAM } from '~/foundation/config/queryKeys';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import { setQueryParams } from '~/foundation/shell/address/address';

/** When the page opens, stores where the user came from (`loginFrom`), and corrects the filter of chats in the URL. */
export function useHandleLinkParams(): void {
  useEffect(() => {
    const query = new URLSearchParams(window.location.search);
    const origin = query.get('loginFrom');
    if (origin) localStore.setItem(storageKeys.LOGIN_FROM, origin);
    // "select" isn't a filter, so a link with this value opens all chats.
    if (query.get(DEFAULT_FILTER_PARAM) === 'select') setQueryParams({ [DEFAULT_FILTER_PARAM]: 'all' });
  }, []);
}

// What the address brings along for the page's first moment.
import { useEffect } from 'react';
import { DEFAULT_FILTER_PARAM } from '~/foundation/config/queryKeys';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import { setQueryParams } from '~/foundation/shell/address/address';

export function useHandleLinkParams(): void {
  useEffect(() => {
    const query = new URLSearchParams(window.location.search);
    const origin = query.get('loginFrom');
    if (origin) localStore.setItem(storageKeys.LOGIN_FROM, origin);
    // Selecting chats is no filter that a link could lead to.
    if (query.get(DEFAULT_FILTER_PARAM) === 'select') setQueryParams({ [DEFAULT_FILTER_PARAM]: 'all' });
  }, []);
}

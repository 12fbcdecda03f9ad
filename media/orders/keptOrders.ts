// Stores the user's open orders. The user pays for pictures and films when they order them, so a reload or a closed
// browser tab must neither lose an order nor send it twice. Here, an order is one film, or all pictures that the user
// has ordered together. Each order has its own entry in local storage, with the id of the responsible browser tab.
// Other browser tabs show the order, and take it over when that tab is closed.
// The chat page loads this file, too, so it imports little.
import { useEffect } from 'react';
import { create } from 'zustand';
import { localStore } from '~/foundation/native/storage';
import { browserTabId, claimWork } from '~/foundation/shell/browserTabs';
import { userStore } from '~/foundation/shell/user';
import { offerRetryOrToast } from '~/foundation/ui/lateParts/missingParts';

/**
 * What orders for pictures and orders for films have in common. Stored in local storage as part of each order, so the
 * fields must keep their names.
 */
export interface KeptOrder {
  id: string;
  /** True while another browser tab is responsible for the order, or while no browser tab is. */
  isElsewhere?: boolean;
  /** Milliseconds since the epoch. The orders are shown sorted by this time. */
  orderedAt?: number;
}

interface OrderStoreOptions<Order> {
  /** The prefix of the storage keys. */
  prefix: string;
  /**
   * Turns a stored record back into an order, because its errors are stored as plain data. Returns undefined for
   * anything else.
   */
  revive: (stored: Partial<Order>) => Order | undefined;
  /** True while the service works on the order or soon will. Other browser tabs show only such orders. */
  isUnderWay: (order: Order) => boolean;
  /** False for orders that are over. They are shown until the page is closed or reloaded, but not stored. */
  isKept?: (order: Order) => boolean;
}

interface OrderSyncHandlers<Order> {
  /** Continues an order of a closed browser tab, or one that this browser tab had before the page was reloaded. */
  takeOver: (order: Order) => void;
  /**
   * Called for each shown order of another browser tab when the stored orders may have changed. `before` is the order
   * as this browser tab shows it, and `now` is the stored order. `now` is undefined if the order isn't under way any
   * more.
   */
  onOtherBrowserTabOrder: (before: Order, now: Order | undefined) => void;
}

const orderLockNameOf = (orderId: string) => `order_${orderId}`;

/** Creates the store for one kind of order: for pictures or for films. */
export function createOrderStore<Order extends KeptOrder>({
  prefix,
  revive,
  isUnderWay,
  isKept = () => true,
}: OrderStoreOptions<Order>) {
  const store = create<{ orders: readonly Order[] }>(() => ({ orders: [] }));
  const find = (id: string) => store.getState().orders.find((order) => order.id === id);
  const isOfThisBrowserTab = (id: string) => find(id)?.isElsewhere === false;

  /** The id of the user whose orders this page shows. It stays while the user has to sign in again. */
  let owner: number | undefined;
  function userId(): number | undefined {
    owner = userStore.getState().user?.id ?? owner;
    return owner;
  }

  /** Returns this user's stored orders, from all browser tabs. Other users of the browser have their own. */
  function read(): (Order & { windowId?: string })[] {
    const names = localStore.keys().filter((name) => name.startsWith(prefix));
    return names.flatMap((name) => {
      const stored = localStore.readJson(name) as (Partial<Order> & { userId?: number }) | null;
      const order = typeof stored?.id === 'string' ? revive(stored) : undefined;
      if (!order) localStore.removeItem(name);
      return order && stored?.userId === userId() ? order : [];
    });
  }

  /** Adds or replaces an order on this page, but not in local storage. */
  function showWithoutStoring(order: Order): void {
    const isEarlier = ({ orderedAt = 0 }: Order) => orderedAt <= (order.orderedAt ?? 0);
    store.setState(({ orders }) => ({
      orders: find(order.id)
        ? orders.map((other) => (other.id === order.id ? order : other))
        : [...orders.filter(isEarlier), order, ...orders.filter((other) => !isEarlier(other))],
    }));
  }

  /** Stores and shows the order. From now on this browser tab is responsible for it. */
  function save(order: Order): void {
    const name = prefix + order.id;
    const own = { orderedAt: Date.now(), ...order, isElsewhere: false };
    // Other browser tabs leave the order alone until this page is closed or reloaded, even if the order waits for the
    // user.
    void claimWork(orderLockNameOf(order.id));
    if (isKept(own)) localStore.setItem(name, JSON.stringify({ ...own, userId: userId(), windowId: browserTabId() }));
    else localStore.removeItem(name);
    showWithoutStoring(own);
  }

  function update(id: string, changes: Partial<Order>): void {
    const order = find(id);
    if (order) save({ ...order, ...changes });
  }

  function forget(id: string): void {
    localStore.removeItem(prefix + id);
    store.setState(({ orders }) => ({ orders: orders.filter((order) => order.id !== id) }));
  }

  /** The ids of orders that this browser tab takes over when their own browser tab is closed. */
  const watchedOrderIds = new Set<string>();

  /**
   * Shows the orders of other browser tabs, and takes an order over as soon as its tab is closed. Unsent drafts are
   * different: they wait until the user opens their composer (`restoreDraft` in `chat/drafts/keepDrafts.ts`).
   */
  function syncWithStorage({ takeOver, onOtherBrowserTabOrder }: OrderSyncHandlers<Order>): void {
    const kept = read();
    const underWay = new Map(kept.filter(isUnderWay).map((order) => [order.id, order]));
    for (const order of store.getState().orders)
      if (order.isElsewhere) onOtherBrowserTabOrder(order, underWay.get(order.id));
    store.setState(({ orders }) => ({
      orders: orders.filter(({ id, isElsewhere }) => !isElsewhere || underWay.has(id)),
    }));
    for (const order of kept.filter(({ id }) => !isOfThisBrowserTab(id))) {
      if (isUnderWay(order)) showWithoutStoring({ ...order, isElsewhere: true });
      if (watchedOrderIds.has(order.id)) continue;
      watchedOrderIds.add(order.id);
      void claimWork(orderLockNameOf(order.id), order.windowId).then(() => {
        // Before it was closed, the other browser tab may have changed or ended the order.
        const left = read().find(({ id }) => id === order.id);
        if (left && !isOfThisBrowserTab(left.id)) takeOver(left);
      });
    }
  }

  return {
    prefix,
    store,
    read,
    find,
    showWithoutStoring,
    save,
    update,
    forget,
    syncWithStorage,
  };
}

/**
 * Calls `sync` when the chat page opens, if there are stored orders, and when another browser tab changes its orders.
 * `sync` loads the code that resumes and shows them, even if the user never opens the studio or the video tab.
 */
export function useOrderSync({ prefix, read }: { prefix: string; read: () => unknown[] }, sync: () => Promise<void>) {
  useEffect(() => {
    const start = (): void => void sync().catch((failure) => offerRetryOrToast(failure, start));
    const onStorage = ({ key }: StorageEvent) => key?.startsWith(prefix) && start();
    if (read().length > 0) start();
    window.addEventListener('storage', onStorage);
    return () => window.removeEventListener('storage', onStorage);
  }, [prefix, read, sync]);
}

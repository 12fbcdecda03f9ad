// What the user has ordered and doesn't have yet. Pictures and films are paid for when they are ordered: neither a reload
// nor a closed window may cost one, or order it a second time. So the browser keeps each order in a place of its own,
// with the name of the window that looks after it. Other windows show it, and go on with it once that one is gone. The
// chat page reads from here too, so it brings no other code along.
import { useEffect } from 'react';
import { create } from 'zustand';
import { localStore } from '~/foundation/native/storage';
import { browserTabId, claimWork } from '~/foundation/shell/browserTabs';
import { userStore } from '~/foundation/shell/user';
import { offerRetryOrToast } from '~/foundation/ui/lateParts/missingParts';

export interface KeptOrder {
  id: string;
  /** Looked after by another window, or by nobody yet. */
  isElsewhere?: boolean;
  /** Milliseconds since the epoch. They are shown in this order. */
  orderedAt?: number;
}

interface OrderStoreOptions<Order> {
  /** Of the orders' names in the browser's storage. */
  prefix: string;
  /** What was stored is plain data. Nothing when it is no order. */
  revive: (stored: Partial<Order>) => Order | undefined;
  /** The service works for it, or soon will: other windows show that. */
  isUnderWay: (order: Order) => boolean;
  /** Others are over, and live as long as the page. */
  isKept?: (order: Order) => boolean;
}

interface OrderSyncHandlers<Order> {
  /** What its window has left when it went, or this one's earlier page. */
  takeOver: (order: Order) => void;
  /** Another window may have come further with an order, or to its end: then nothing of it is under way. */
  onOtherBrowserTabOrder: (before: Order, now: Order | undefined) => void;
}

const orderLockNameOf = (orderId: string) => `order_${orderId}`;

export function createOrderStore<Order extends KeptOrder>({
  prefix,
  revive,
  isUnderWay,
  isKept = () => true,
}: OrderStoreOptions<Order>) {
  const store = create<{ orders: readonly Order[] }>(() => ({ orders: [] }));
  const find = (id: string) => store.getState().orders.find((order) => order.id === id);
  const isOfThisBrowserTab = (id: string) => find(id)?.isElsewhere === false;

  /** A page belongs to one person, also while he has to sign in again. */
  let owner: number | undefined;
  function userId(): number | undefined {
    owner = userStore.getState().user?.id ?? owner;
    return owner;
  }

  /** This user's, of all windows. Others of this browser have orders of their own. */
  function read(): (Order & { windowId?: string })[] {
    const names = localStore.keys().filter((name) => name.startsWith(prefix));
    return names.flatMap((name) => {
      const stored = localStore.readJson(name) as (Partial<Order> & { userId?: number }) | null;
      const order = typeof stored?.id === 'string' ? revive(stored) : undefined;
      if (!order) localStore.removeItem(name);
      return order && stored?.userId === userId() ? order : [];
    });
  }

  /** Without writing it down. */
  function showWithoutStoring(order: Order): void {
    const isEarlier = ({ orderedAt = 0 }: Order) => orderedAt <= (order.orderedAt ?? 0);
    store.setState(({ orders }) => ({
      orders: find(order.id)
        ? orders.map((other) => (other.id === order.id ? order : other))
        : [...orders.filter(isEarlier), order, ...orders.filter((other) => !isEarlier(other))],
    }));
  }

  /** From now on it is this window's. */
  function save(order: Order): void {
    const name = prefix + order.id;
    const own = { orderedAt: Date.now(), ...order, isElsewhere: false };
    // For as long as this page lives, other windows leave it alone, also while it waits for the user.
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

  /** Orders with which this page goes on when their window is gone. */
  const watchedOrderIds = new Set<string>();

  /**
   * What a window has ordered goes on in another one as soon as that window is gone. Unsent words don't: they wait until
   * somebody opens their composer (`bringBack` in `chat/drafts/keepDrafts.ts`).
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
        // Its window may have come further with it, or to its end.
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
    showWithoutStoring: showWithoutStoring,
    save,
    update,
    forget,
    syncWithStorage: syncWithStorage,
  };
}

/** For the chat page: orders go on whether or not their tab is opened. Its code comes as soon as there is one. */
export function useOrderSync({ prefix, read }: { prefix: string; read: () => unknown[] }, sync: () => Promise<void>) {
  useEffect(() => {
    const start = (): void => void sync().catch((failure) => offerRetryOrToast(failure, start));
    const onStorage = ({ key }: StorageEvent) => key?.startsWith(prefix) && start();
    if (read().length > 0) start();
    window.addEventListener('storage', onStorage);
    return () => window.removeEventListener('storage', onStorage);
  }, [prefix, read, sync]);
}

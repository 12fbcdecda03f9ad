// In which kind of shell the screens run: a browser tab, the installed application, or Telegram's web-app view.
import { useEffect } from 'react';
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore, sessionStore } from '~/foundation/native/storage';

export type AppType = 'web' | 'webapp' | 'pwa';

/** What we use of the object that Telegram's script puts on the page. */
interface TelegramWebApp {
  initData: string;
  initDataUnsafe: { user?: { id: number; first_name?: string; username?: string } };
  ready(): void;
  expand(): void;
  close(): void;
  disableVerticalSwipes?(): void;
  setHeaderColor(color: string): void;
  setBackgroundColor(color: string): void;
}

declare global {
  interface Window {
    Telegram?: { WebApp?: TelegramWebApp };
  }
}

interface AppTypeContext {
  appType: AppType;
  webApp?: TelegramWebApp;
  initData?: string;
  unsafeData?: TelegramWebApp['initDataUnsafe'];
  user?: TelegramWebApp['initDataUnsafe']['user'];
}

const TELEGRAM_SCRIPT = 'https://telegram.org/js/telegram-web-app.js';

const appTypeStore = create<AppTypeContext>(() => ({ appType: 'web' }));

export const useAppType = (): AppTypeContext => appTypeStore();

export const currentAppType = (): AppType => appTypeStore.getState().appType;

/**
 * What the platform itself says wins. Only the installed application is remembered: a plain tab may share its storage with
 * Telegram's, and isn't in Telegram for that.
 */
export function settleAppType(detected: AppType, storage: Pick<Storage, 'getItem' | 'setItem'>): AppType {
  const stored = storage.getItem(storageKeys.APP_TYPE) as AppType | null;
  if (stored === 'pwa' && detected === 'web') return stored;
  storage.setItem(storageKeys.APP_TYPE, detected);
  return detected;
}

/**
 * Telegram starts a web app with its launch data behind the "#", and only then is its script worth loading. The script
 * keeps the data for as long as the tab lives: the address loses them on the way to the next page.
 */
async function loadTelegramWebApp(): Promise<TelegramWebApp | undefined> {
  if (window.location.hash.includes('tgWebAppData=')) sessionStore.setItem(storageKeys.IS_TELEGRAM_TAB, 'true');
  if (!window.Telegram && sessionStore.getItem(storageKeys.IS_TELEGRAM_TAB)) {
    await new Promise((settled) => {
      const script = document.createElement('script');
      script.src = TELEGRAM_SCRIPT;
      script.onload = settled;
      script.onerror = settled;
      document.head.append(script);
    });
  }
  const webApp = window.Telegram?.WebApp;
  return webApp?.initData ? webApp : undefined;
}

export async function startAppType(): Promise<void> {
  const webApp = await loadTelegramWebApp();
  if (webApp) {
    const { initData, initDataUnsafe: unsafeData } = webApp;
    const appType = settleAppType('webapp', localStore);
    appTypeStore.setState({ appType, webApp, initData, unsafeData, user: unsafeData.user });
    return;
  }
  const isInstalled = window.matchMedia('(display-mode: standalone)').matches;
  appTypeStore.setState({ appType: settleAppType(isInstalled ? 'pwa' : 'web', localStore) });
}

/** Dresses Telegram's frame in our colours and keeps the page in place when the keyboard closes. */
export function useTelegramFrame(colorMode: 'light' | 'dark', isMac: boolean): void {
  const { webApp } = useAppType();

  useEffect(() => {
    if (!webApp) return;
    const isLight = colorMode === 'light';
    webApp.ready();
    webApp.expand();
    webApp.disableVerticalSwipes?.();
    webApp.setHeaderColor(isLight ? '#dfeae7' : '#314F48');
    webApp.setBackgroundColor(isLight ? '#f8f8f8' : '#24272C');
    document.documentElement.style.overflow = isMac ? 'auto' : 'hidden';
  }, [webApp, colorMode, isMac]);

  useEffect(() => {
    if (!webApp || !isMac) return;
    const scrollToTop = () => window.scrollTo(0, 0);
    document.addEventListener('focusout', scrollToTop);
    return () => document.removeEventListener('focusout', scrollToTop);
  }, [webApp, isMac]);
}

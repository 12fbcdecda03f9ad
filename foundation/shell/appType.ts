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
  isVersionAtLeast(version: string): boolean;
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

/** Telegram's frame reaches below the line that an iPhone keeps for itself. */
export const useIsOverHomeBar = (): boolean => useAppType().appType === 'webapp' && /iphone/i.test(navigator.userAgent);

export const currentAppType = (): AppType => appTypeStore.getState().appType;

/**
 * What the platform itself says wins. Only the installed application is remembered: a plain tab may share its storage with
 * Telegram's, and isn't in Telegram for that.
 */
export function resolveAppType(detected: AppType, storage: Pick<Storage, 'getItem' | 'setItem'>): AppType {
  const stored = storage.getItem(storageKeys.APP_TYPE) as AppType | null;
  if (stored === 'pwa' && detected === 'web') return stored;
  storage.setItem(storageKeys.APP_TYPE, detected);
  return detected;
}

/**
 * Telegram starts a web app with its launch data behind the "#". The tab remembers it: the address loses them on the way
 * to the next page.
 */
function detectTelegram(): boolean {
  if (window.location.hash.includes('tgWebApp')) sessionStore.setItem(storageKeys.IS_TELEGRAM_TAB, 'true');
  return sessionStore.getItem(storageKeys.IS_TELEGRAM_TAB) !== null;
}

/** Nobody waits for it: its site can't be reached everywhere, and without it only Telegram's frame stays as it is. */
function loadTelegramWebApp(): void {
  const script = document.createElement('script');
  script.src = TELEGRAM_SCRIPT;
  script.onload = () => {
    const webApp = window.Telegram?.WebApp;
    if (!webApp) return;
    const { initData, initDataUnsafe: unsafeData } = webApp;
    appTypeStore.setState({ webApp, initData, unsafeData, user: unsafeData.user });
  };
  document.head.append(script);
}

export function detectAppType(): void {
  const isInTelegram = detectTelegram();
  const isInstalled = window.matchMedia('(display-mode: standalone)').matches;
  const detected = isInTelegram ? 'webapp' : isInstalled ? 'pwa' : 'web';
  appTypeStore.setState({ appType: resolveAppType(detected, localStore) });
  if (isInTelegram) loadTelegramWebApp();
}

/** Dresses Telegram's frame in our colours and keeps the page in place when the keyboard closes. */
export function useTelegramFrame(colorMode: 'light' | 'dark', isMac: boolean): void {
  const { appType, webApp } = useAppType();

  useEffect(() => {
    if (!webApp) return;
    const isLight = colorMode === 'light';
    webApp.ready();
    webApp.expand();
    webApp.disableVerticalSwipes?.();
    // Earlier applications know no colours but their own, and the script throws.
    if (webApp.isVersionAtLeast('6.9')) webApp.setHeaderColor(isLight ? '#dfeae7' : '#314F48');
    webApp.setBackgroundColor(isLight ? '#f8f8f8' : '#24272C');
    document.documentElement.style.overflow = isMac ? 'auto' : 'hidden';
  }, [webApp, colorMode, isMac]);

  useEffect(() => {
    if (appType !== 'webapp' || !isMac) return;
    const scrollToTop = () => window.scrollTo(0, 0);
    document.addEventListener('focusout', scrollToTop);
    return () => document.removeEventListener('focusout', scrollToTop);
  }, [appType, isMac]);
}

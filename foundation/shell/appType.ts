// Knows where the application runs: in a browser tab, as an installed application, or in Telegram's web-app view.
import { useEffect } from 'react';
import { create } from 'zustand';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore, sessionStore } from '~/foundation/native/storage';

/**
 * Where the application runs: in Telegram ("webapp"), as an installed web app ("pwa") or elsewhere, such as in a
 * browser tab ("web"). Stored in local storage (`appType`), so the values must stay.
 */
export type AppType = 'web' | 'webapp' | 'pwa';

/** The part that we use of the object from Telegram's script. */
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
  BackButton: {
    show(): void;
    hide(): void;
    onClick(listener: () => void): void;
    offClick(listener: () => void): void;
  };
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

/**
 * Returns whether the application runs in Telegram, as an installed web app or elsewhere, such as in a browser tab. In
 * Telegram, also returns Telegram's data about the user, and the object that controls Telegram's frame, once Telegram's
 * script has loaded.
 */
export const useAppType = (): AppTypeContext => appTypeStore();

/** Tells whether the page lies under an iPhone's home bar. Only Telegram's frame reaches down that far. */
export const useIsOverHomeBar = (): boolean => useAppType().appType === 'webapp' && /iphone/i.test(navigator.userAgent);

/** Returns where the application runs, for code outside of components. */
export const currentAppType = (): AppType => appTypeStore.getState().appType;

/**
 * Returns and stores the type. A detected "pwa" or "webapp" always wins. If neither is detected, a stored "pwa" stays,
 * but a stored "webapp" doesn't, because an ordinary browser tab may share its storage with Telegram's web-app view.
 */
export function resolveAppType(detected: AppType, storage: Pick<Storage, 'getItem' | 'setItem'>): AppType {
  const stored = storage.getItem(storageKeys.APP_TYPE) as AppType | null;
  if (stored === 'pwa' && detected === 'web') return stored;
  storage.setItem(storageKeys.APP_TYPE, detected);
  return detected;
}

/**
 * Tells whether the page runs in Telegram. Telegram starts a web app with its launch data behind the "#". The browser
 * tab remembers that, because the next page's address no longer contains the data.
 */
function detectTelegram(): boolean {
  if (window.location.hash.includes('tgWebApp')) sessionStore.setItem(storageKeys.IS_TELEGRAM_TAB, 'true');
  return sessionStore.getItem(storageKeys.IS_TELEGRAM_TAB) !== null;
}

/**
 * Loads Telegram's script, which controls Telegram's frame around the page. The application doesn't wait for the
 * script, because Telegram's site can't be reached from everywhere. Without the script, the frame keeps Telegram's
 * colours.
 */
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

/**
 * Finds out whether the application runs in Telegram, as an installed web app or in a browser tab. Stores the result
 * for `useAppType`.
 */
export function initAppType(): void {
  const isInTelegram = detectTelegram();
  const isInstalled = window.matchMedia('(display-mode: standalone)').matches;
  const detected = isInTelegram ? 'webapp' : isInstalled ? 'pwa' : 'web';
  const appType = resolveAppType(detected, localStore);
  appTypeStore.setState({ appType });
  document.body.classList.toggle('pwa-mode', appType === 'pwa');
  if (isInTelegram) loadTelegramWebApp();
}

/**
 * Gives Telegram's frame our colours. On Apple devices, also scrolls the page back to its top when a field loses focus,
 * because the keyboard closes then, and the page must stay in place.
 */
export function useTelegramFrame(colorMode: 'light' | 'dark', isMac: boolean): void {
  const { appType, webApp } = useAppType();

  useEffect(() => {
    if (!webApp) return;
    const isLight = colorMode === 'light';
    webApp.ready();
    webApp.expand();
    webApp.disableVerticalSwipes?.();
    // In older Telegram applications, Telegram's script throws if the header gets a colour that isn't Telegram's own.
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

// The HTML document around every page, and the code that runs when the application starts.
import { type ComponentType, type ReactNode, Suspense, useEffect, useState } from 'react';
import { Links, Outlet, Scripts, ScrollRestoration, useLocation, useRouteError } from 'react-router';
import { isMobileDevice } from '~/foundation/config/platformInfo';
import { storageKeys } from '~/foundation/config/storageKeys';
import { earlyRequestsScript } from '~/foundation/http/earlyRequests';
import { hasOwnerSignedOut } from '~/foundation/http/pageOwner';
import { startupRecoveryScript } from '~/foundation/http/startupRecovery';
import { nativeBridge } from '~/foundation/native/nativeBridge';
import { localStore } from '~/foundation/native/storage';
import { storageFallbackScript } from '~/foundation/native/storageFallbackScript';
import { AppErrorBoundary, leaveAfterCrash } from '~/foundation/shell/AppErrorBoundary';
import { AuthGuard } from '~/foundation/shell/AuthGuard';
import { AddressWriter } from '~/foundation/shell/address/address';
import { DeepLinkListener } from '~/foundation/shell/address/DeepLinkListener';
import { startAnalytics } from '~/foundation/shell/analytics/analytics';
import { YandexMetrikaTracker } from '~/foundation/shell/analytics/YandexMetrikaTracker';
import { initAppType, useTelegramFrame } from '~/foundation/shell/appType';
import { initializeBrowserTab } from '~/foundation/shell/browserTabs';
import { patchHistory } from '~/foundation/shell/dialogHistory';
import { dialogStore } from '~/foundation/shell/dialogs';
import { FullWindowSpinner } from '~/foundation/shell/FullWindowSpinner';
import { loadWhenIdle } from '~/foundation/shell/idleCode';
import { currentLanguage, loadLanguage } from '~/foundation/shell/language';
import { listenToPhoneBack, useTelegramBack } from '~/foundation/shell/phoneBack';
import { initializePhoneSignIn } from '~/foundation/shell/phoneSignIn';
import { SelectedSubscriptionReader } from '~/foundation/shell/selectedSubscription';
import { updateTranslatedTexts } from '~/foundation/shell/translatedTexts';
import { blockAccidentalPresses } from '~/foundation/ui/accidentalPresses';
import { AppThemeProvider } from '~/foundation/ui/colors/AppThemeProvider';
import { useColorMode } from '~/foundation/ui/colors/colorMode';
import { colorModeScript } from '~/foundation/ui/colors/colorModeScript';
import { restoreButtonFocus } from '~/foundation/ui/controls/restoreFocus';
import { lazyOptional, lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import { useBackOnline } from '~/foundation/ui/lateParts/missingParts';
import { PageCodeGate } from '~/foundation/ui/PageCodeGate';
import { useIsMac } from '~/foundation/ui/screen';
import { countdownStore } from '~/foundation/ui/toasts/undoCountdown';
import { VIEWPORT, viewportScript } from '~/foundation/ui/viewport';
import { MobileShell } from '~/frame/updates/MobileShell';
import { GiftCodeReader } from '~/plans/GiftCodeReader';
import { fetchPrices } from '~/plans/priceStore';

const KEYWORDS = 'chat gpt, chatgpt, chat gpt 4, chatgpt 4, чат гпт, чат гпт 4, midjourney, tavrin, tavrin bot, gpt';

// Runs before React renders, so that the first screen already fits the place where the client runs: a website, Telegram
// or an installed app. The texts start loading here, too.
if (typeof window !== 'undefined') {
  initAppType();
  patchHistory();
  blockAccidentalPresses();
  restoreButtonFocus();
  updateTranslatedTexts();
}
const startupPromise =
  typeof window === 'undefined' ? undefined : Promise.all([loadLanguage(), initializeBrowserTab()]);

/**
 * A script in the pre-rendered HTML, which runs before React starts. The code that the client loads doesn't contain
 * this script a second time.
 */
const HEAD_SCRIPT = import.meta.env.SSR
  ? startupRecoveryScript + storageFallbackScript + earlyRequestsScript + colorModeScript + viewportScript
  : '';

/** Renders the HTML document, with its head. */
export function Layout({ children }: { children: ReactNode }) {
  return (
    <html lang="ru" suppressHydrationWarning>
      <head>
        <meta charSet="utf-8" />
        <meta name="viewport" content={VIEWPORT} />
        <meta name="theme-color" content="#fff" />
        <meta name="keywords" content={KEYWORDS} />
        <link rel="manifest" href="/manifest.json" />
        <link rel="manifest" href="/site.webmanifest" />
        <link rel="icon" href="/favicon.ico" />
        <link rel="icon" type="image/png" sizes="32x32" href="/favicon-32x32.png" />
        <link rel="icon" type="image/png" sizes="16x16" href="/favicon-16x16.png" />
        <link rel="apple-touch-icon" href="/icon.png" />
        <link rel="apple-touch-icon" sizes="180x180" href="/apple-touch-icon.png" />
        {/* biome-ignore lint/security/noDangerouslySetInnerHtml: our own constants. */}
        <script suppressHydrationWarning dangerouslySetInnerHTML={{ __html: HEAD_SCRIPT }} />
        <Links />
      </head>
      <body>
        {children}
        <ScrollRestoration />
        <Scripts />
      </body>
    </html>
  );
}

const StatusBarConfigurator = lazyOptional(() => import('~/foundation/shell/StatusBarConfigurator'));
const PhoneFocus = lazyOptional(() => import('~/foundation/ui/controls/PhoneFocus'));

/** Components that react to events on every page, until the browser tab is closed or reloaded. */
const Listeners = () => (
  <>
    <AddressWriter />
    <PageCodeGate />
    <DeepLinkListener />
    <Suspense>{nativeBridge().isNative && <StatusBarConfigurator />}</Suspense>
    <Suspense>{isMobileDevice() && <PhoneFocus />}</Suspense>
    <SelectedSubscriptionReader />
    <GiftCodeReader />
    <TelegramFrame />
  </>
);

function TelegramFrame(): null {
  useTelegramFrame(useColorMode().colorMode, useIsMac());
  useTelegramBack();
  return null;
}

const loadOverlays = () => import('./PageOverlays');
const PageOverlays = lazyOverlay<ComponentType<{ isOpen: boolean }>>(loadOverlays);

/**
 * Shows the dialogs that any page can open, and the toasts that offer to undo a deletion. Their code loads when the page
 * is idle, or when it is needed. The sign-in and sign-up pages don't need it.
 */
function Overlays() {
  const isSigningIn = useLocation().pathname.startsWith('/auth');
  const isDialogOpen = dialogStore((open) => Object.values(open).some(Boolean));
  const isDeletionRunning = countdownStore(({ running }) => running.length > 0);
  const [isDue, setIsDue] = useState(() => localStore.getItem(storageKeys.UNFINISHED_PAYMENT) !== null);
  useEffect(() => void loadWhenIdle(async () => setIsDue(true)), []);
  return <Suspense>{!isSigningIn && <PageOverlays isOpen={isDue || isDialogOpen || isDeletionRunning} />}</Suspense>;
}

/** Starts the application, and shows the current page in it. */
export default function AppRoot() {
  const [isReady, setIsReady] = useState(false);

  useEffect(() => {
    window.untilStarted?.abort();
    startupPromise?.then(() => {
      // Not earlier: if a browser extension has changed the page, React may draw the whole page again, with the language
      // of the pre-rendered page.
      document.documentElement.lang = currentLanguage();
      setIsReady(true);
      // This request contains the language, so it is sent only when the language is known.
      fetchPrices();
      // This code deletes what a sign-out has left of the user's unsent work. If it can't load, the next page tries again.
      if (hasOwnerSignedOut()) loadOverlays().catch(() => {});
    });
    initializePhoneSignIn();
    return startAnalytics();
  }, []);

  useEffect(listenToPhoneBack, []);
  useBackOnline(fetchPrices);

  if (!isReady) return <FullWindowSpinner />;
  return (
    <AppErrorBoundary>
      <AppThemeProvider>
        <Listeners />
        <YandexMetrikaTracker />
        <AuthGuard>
          <MobileShell>
            <Outlet />
          </MobileShell>
        </AuthGuard>
        <Overlays />
      </AppThemeProvider>
    </AppErrorBoundary>
  );
}

/** Reports errors outside `AppRoot`, for example if a page's code can't be loaded, and opens the error page. */
export function ErrorBoundary() {
  const failure = useRouteError();
  useEffect(() => leaveAfterCrash(failure instanceof Error ? failure : new Error(String(failure))), [failure]);
  return null;
}

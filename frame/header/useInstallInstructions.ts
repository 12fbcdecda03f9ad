// Controls the dialog that explains how to add the application to a phone's home screen. The user can open the dialog
// from the menu. In narrow browser windows, it also opens by itself for signed-in users, once on each page. Before
// that, it waits until the user hasn't typed, received an answer or had another dialog open for a while. Users can
// switch this off.
import { useEffect, useState } from 'react';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { storageKeys } from '~/foundation/config/storageKeys';
import { useLocalStorageState } from '~/foundation/config/useLocalStorageState';
import { useUrlVariant } from '~/foundation/shell/address/urlVariant';
import { useAppType } from '~/foundation/shell/appType';
import { useUserContext } from '~/foundation/shell/user';
import { useAutoOpen } from '~/foundation/ui/controls/autoOpen';
import { useIsUserBusy } from '~/foundation/ui/controls/userBusy';
import { useIsNarrow } from '~/foundation/ui/screen';

const INSTRUCTIONS_DELAY_MS = 22_000;

/** Returns whether the dialog is open, and the functions that open and close it. */
export function useInstallInstructions(load: () => Promise<unknown>) {
  const { user } = useUserContext();
  const { appType } = useAppType();
  const { isIframe } = useUrlVariant();
  const isNarrow = useIsNarrow();
  const isUserBusy = useIsUserBusy();
  // True if the dialog must never open by itself again.
  const [isSwitchedOff, setIsSwitchedOff] = useLocalStorageState(storageKeys.IS_INSTALL_NOTICE_OFF, false);
  const [wasQuiet, setWasQuiet] = useState(false);
  const [isAskedFor, setIsAskedFor] = useState(false);
  const [isCheckboxShown, setIsCheckboxShown] = useState(false);

  const isTelegram = appType === 'webapp' && !isIframe;
  useEffect(() => {
    if (isTelegram) setIsSwitchedOff(true);
  }, [isTelegram, setIsSwitchedOff]);

  const isDue =
    Boolean(user) &&
    isSwitchedOff === false &&
    appType === 'web' &&
    isNarrow &&
    !isUserBusy &&
    !isIframe &&
    !isNativePlatform();

  useEffect(() => {
    if (!isDue) return;
    const timer = setTimeout(() => setWasQuiet(true), INSTRUCTIONS_DELAY_MS);
    return () => {
      clearTimeout(timer);
      setWasQuiet(false);
    };
  }, [isDue]);
  const offer = useAutoOpen(wasQuiet, { load });
  // The dialog contains a checkbox only when it opens by itself. This state isn't reset when the dialog closes, so that
  // the checkbox stays visible while the dialog fades away.
  if (offer.isOpen && !isCheckboxShown) setIsCheckboxShown(true);

  return {
    isOpen: isAskedFor || offer.isOpen,
    isCheckboxShown,
    isSwitchedOff: isSwitchedOff ?? false,
    onToggleSwitchedOff: () => setIsSwitchedOff(!isSwitchedOff),
    close: () => {
      setIsAskedFor(false);
      offer.close();
    },
    open: () => {
      setIsCheckboxShown(false);
      setIsAskedFor(true);
    },
  };
}

export type InstallInstructionsState = ReturnType<typeof useInstallInstructions>;

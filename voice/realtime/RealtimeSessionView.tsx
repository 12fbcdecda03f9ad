/*
 * Shows a realtime call with its controls, and ties the call's life to that of the view. The call
 * itself lives in `realtimeCallStore`; this view renders the store's state and passes the user's
 * actions to `startCall`, `toggleMicrophone` and `closeCall`. The settings dialog opens first, and
 * its start button leads to `start`, which begins the call with the chosen settings. The resulting
 * voice stream goes both to the visualizer and to an audio element that plays it.
 */
import { useEffect, useRef, useState } from 'react';
import { formatRequestsLeft } from '~/foundation/format/text';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { MicrophoneIcon } from '~/foundation/ui/icons/MicrophoneIcon';
import { MicrophoneOffIcon } from '~/foundation/ui/icons/MicrophoneOffIcon';
import { SettingsGearIcon } from '~/foundation/ui/icons/SettingsGearIcon';
import { canBumpSubscription, isBusinessPlan } from '~/plans/plans';
import { useOpenPriceList } from '~/plans/useOpenPriceList';
import { useCallSettings } from './callSettings';
import styles from './RealtimeSessionView.module.css';
import { RealtimeSettingsModal } from './RealtimeSettingsModal';
import { closeCall, realtimeCallStore, startCall, toggleMicrophone } from './realtimeCall';
import { VoiceVisualizer } from './VoiceVisualizer';

/** Shows the realtime call. When this view disappears, the call ends. */
export function RealtimeSessionView() {
  const { t } = useLanguage();
  const { user } = useUserContext();
  const { phase, voice, isMicrophoneOn, requestsLeft } = realtimeCallStore();
  const microphone = useRef<HTMLButtonElement>(null);
  // Open from the beginning, but the dialog also waits for `isReady`. Otherwise it would remember
  // the settings from before the stored ones were read, and closing it would write those back.
  const [isSettingsOpen, setIsSettingsOpen] = useState(true);
  // Read here and passed down, so that the dialog edits the same settings that `start` uses.
  const state = useCallSettings();
  const left = formatRequestsLeft(requestsLeft, user?.extraRequestsCount);
  const MicrophoneSign = isMicrophoneOn ? MicrophoneIcon : MicrophoneOffIcon;

  // Returns `closeCall` as the cleanup and does nothing on mounting. The empty dependency list
  // keeps the call running through rerenders.
  useEffect(() => closeCall, []);

  async function start() {
    const { settings } = state;
    // Instructions of only spaces count as empty too. The default text is put in for this call
    // only and isn't stored, so it still follows the user's language next time.
    const instructions = settings.instructions.trim() || t('realtime:default_realtime_instruction');
    await startCall({ ...settings, instructions });
    // Runs once `startCall` has resolved, so the dialog stays open while that is pending.
    closeSettings();
  }

  function closeSettings() {
    setIsSettingsOpen(false);
    // The dialog doesn't return the focus by itself, so it is moved to the microphone button here.
    microphone.current?.focus();
  }

  return (
    <div className={styles.view}>
      <div className={styles.middle}>
        <VoiceVisualizer stream={voice} />
        <Voice stream={voice} />
        <p role="status">{left !== undefined && t('profile:left_request_label', { value: left })}</p>
      </div>
      <PlanOffer />
      <div className={styles.buttons}>
        <IconButton
          ref={microphone}
          label={t('chat:voice')}
          aria-pressed={isMicrophoneOn}
          data-is-off={!isMicrophoneOn || undefined}
          onClick={toggleMicrophone}
        >
          <MicrophoneSign size={24} color="currentColor" />
        </IconButton>
        <IconButton label={t('common:settings')} onClick={() => setIsSettingsOpen(true)}>
          <SettingsGearIcon size={24} color="currentColor" />
        </IconButton>
      </div>
      <RealtimeSettingsModal
        {...state}
        phase={phase}
        isOpen={isSettingsOpen && state.isReady}
        onClose={closeSettings}
        onStart={start}
      />
    </div>
  );
}

function Voice({ stream }: { stream: MediaStream | null }) {
  const audio = useRef<HTMLAudioElement>(null);
  useEffect(() => {
    // A stream can't be given as a `src` address, so it is assigned to the element directly. Null
    // detaches the previous stream.
    if (audio.current) audio.current.srcObject = stream;
  }, [stream]);
  // biome-ignore lint/a11y/useMediaCaption: a live conversation has no captions.
  return <audio ref={audio} autoPlay />;
}

/** Offers a better plan to users whose plan has no realtime calls. */
function PlanOffer() {
  const { t } = useLanguage();
  const { user } = useUserContext();
  // Selects one field, so this part doesn't rerender when other parts of the call's state change.
  const refusal = realtimeCallStore(({ planRefusal }) => planRefusal);
  const { isOpening, open } = useOpenPriceList();
  // A refusal alone isn't enough: the offer is also left out for users who can't move to a better
  // plan and for those on a business plan.
  if (refusal === null || !canBumpSubscription(user) || isBusinessPlan(user)) return null;
  return (
    <div className={styles.offer}>
      {refusal}
      <AppButton loading={isOpening} onClick={() => open()}>
        {t('common:bump_subscription')}
      </AppButton>
    </div>
  );
}

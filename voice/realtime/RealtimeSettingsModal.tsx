import { type SubmitEvent, useEffect, useRef, useState } from 'react';
import { isMobileDevice } from '~/foundation/config/platformInfo';
import { useLanguage } from '~/foundation/shell/language';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { AutoResizeTextarea } from '~/foundation/ui/controls/AutoResizeTextarea';
import { PrimaryButton } from '~/foundation/ui/controls/PrimaryButton';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import { InfoIcon } from '~/foundation/ui/icons/InfoIcon';
import { ModelSectionsModal } from '~/models/ModelSectionsModal';
import { ModelSwitcherButton } from '~/models/ModelSwitcherButton';
import type { RealtimeModelId } from '~/models/modelIds';
import { realtimeMenu } from '~/models/modelMenus';
import { getModelLongName } from '~/models/modelNames';
import type { RealtimeVoice } from '../voiceApi';
import { areSameSettings, type CallSettingsState } from './callSettings';
import styles from './RealtimeSettingsModal.module.css';
import { voiceOptions, voiceSampleAddressOf } from './voices';

/** Ready-made roles. Choosing a role replaces the instructions with its text. */
const ROLES = [
  ['realtime:tutor', 'realtime:tutor_description'],
  ['realtime:translator', 'realtime:translator_description'],
  ['realtime:therapist', 'realtime:therapist_description'],
  ['realtime:meditation', 'realtime:meditation_description'],
  ['realtime:default', 'realtime:default_realtime_instruction'],
] as const;

interface RealtimeSettingsModalProps extends CallSettingsState {
  phase: 'idle' | 'starting' | 'connected';
  isOpen: boolean;
  onClose: () => void;
  /** Starts the call. If a call is running, it is restarted with the changed settings. */
  onStart: () => void;
}

/** The dialog for choosing the voice, the model and the instructions of a realtime call. */
export function RealtimeSettingsModal({
  isOpen,
  onClose,
  onStart,
  phase,
  settings,
  change,
}: RealtimeSettingsModalProps) {
  const { t } = useLanguage();
  /** The settings when the dialog was opened. Closing the dialog without starting restores them. */
  const [settingsBefore, setSettingsBefore] = useState(settings);
  const [wasOpen, setWasOpen] = useState(false);
  if (isOpen !== wasOpen) {
    setWasOpen(isOpen);
    if (isOpen) setSettingsBefore(settings);
  }
  const sample = useVoiceSample(isOpen);
  const isStarting = phase !== 'connected' || !areSameSettings(settings, settingsBefore);

  function submit(event: SubmitEvent) {
    event.preventDefault();
    sample.stop();
    setSettingsBefore(settings);
    if (isStarting) onStart();
    else onClose();
  }

  function discardChanges() {
    change(settingsBefore);
    onClose();
  }

  return (
    <AppModal
      isOpen={isOpen}
      onClose={discardChanges}
      // A press beside the dialog is often an accident, and would discard the instructions that the user has typed.
      closeOnOverlayClick={areSameSettings(settings, settingsBefore)}
      // When the dialog closes, the call's microphone button takes the focus instead.
      returnFocusOnClose={false}
      title={t('common:settings')}
      body={
        <form className={styles.form} onSubmit={submit}>
          <ModelField model={settings.model} onChange={(model) => change({ model })} />
          <InstructionsField
            instructions={settings.instructions}
            onChange={(instructions) => change({ instructions })}
          />
          <fieldset className={styles.voices}>
            <legend>{t('chat:realtime_voice')}</legend>
            {(Object.keys(voiceOptions) as RealtimeVoice[]).map((voice) => (
              <button
                key={voice}
                type="button"
                aria-pressed={voice === settings.voice}
                onClick={() => {
                  change({ voice });
                  sample.play(voice);
                }}
              >
                {voiceOptions[voice].emoji} {voiceOptions[voice].label}
              </button>
            ))}
          </fieldset>
          <PrimaryButton type="submit" loading={phase === 'starting'}>
            {t(isStarting ? 'chat:start' : 'common:continue')}
          </PrimaryButton>
        </form>
      }
    />
  );
}

function ModelField({ model, onChange }: { model: RealtimeModelId; onChange: (model: RealtimeModelId) => void }) {
  const { t } = useLanguage();
  const [isChoosing, setIsChoosing] = useState(false);
  return (
    <div className={styles.field}>
      <span>{t('common:model_label_is_default')}</span>
      <ModelSwitcherButton
        models={model}
        name={getModelLongName(model, 'realtime')}
        onOpen={() => setIsChoosing(true)}
      />
      <ModelSectionsModal
        isOpen={isChoosing}
        onClose={() => setIsChoosing(false)}
        items={realtimeMenu(model)}
        onPick={(picked) => onChange(picked as RealtimeModelId)}
      />
    </div>
  );
}

interface InstructionsFieldProps {
  instructions: string;
  onChange: (instructions: string) => void;
}

/**
 * The text field for the instructions. If the user has written none, it contains the default ones. They are selected,
 * so that typing replaces them.
 */
function InstructionsField({ instructions, onChange }: InstructionsFieldProps) {
  const { t } = useLanguage();
  const field = useRef<HTMLTextAreaElement>(null);
  const label = t('chat:assistant_instructions');

  function chooseRole(text: string) {
    onChange(text);
    field.current?.focus();
  }

  return (
    <div className={styles.field}>
      <span>
        {label}
        <TouchTooltip label={t('chat:tooltip_instruction_realtime')}>
          <InfoIcon size={18} />
        </TouchTooltip>
      </span>
      <AutoResizeTextarea
        ref={field}
        className={styles.instructions}
        minRows={3}
        aria-label={label}
        placeholder={t('chat:assistant_placeholder_instructions')}
        data-autofocus={!isMobileDevice() || undefined}
        value={instructions || t('realtime:default_realtime_instruction')}
        onFocus={({ currentTarget }) => !instructions && currentTarget.select()}
        onChange={({ currentTarget }) => {
          onChange(currentTarget.value);
          // When the user has emptied the field, the default instructions appear in it right after this event.
          if (!currentTarget.value) queueMicrotask(() => currentTarget.select());
        }}
      />
      <div className={styles.roles}>
        {ROLES.map(([title, description]) => (
          <button key={title} type="button" onClick={() => chooseRole(t(description))}>
            {t(title)}
          </button>
        ))}
      </div>
    </div>
  );
}

/**
 * Returns the functions that play and stop a sample of a voice. The sample also stops when the dialog closes, because
 * an open microphone would pick it up.
 */
function useVoiceSample(isOpen: boolean) {
  const [audio] = useState(() => new Audio());
  useEffect(() => {
    if (!isOpen) return;
    return () => audio.pause();
  }, [isOpen, audio]);

  return {
    stop: () => audio.pause(),
    play(voice: RealtimeVoice) {
      audio.src = voiceSampleAddressOf(voice);
      // If the sample can't be played, the voice is still chosen.
      audio.play().catch(() => {});
    },
  };
}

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

/** Ready roles: each text becomes the instructions. */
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
  /** Also begins a running conversation anew. */
  onStart: () => void;
}

export function RealtimeSettingsModal({
  isOpen,
  onClose,
  onStart,
  phase,
  settings,
  change,
}: RealtimeSettingsModalProps) {
  const { t } = useLanguage();
  /** As the dialog found them: what is given up goes back to these. */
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
      // It opens together with the conversation, which takes the focus over.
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
 * Never empty: without words of the user's own, the default ones stand there. They are selected, so that the next letter
 * takes their place.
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
          // They come back into an emptied field right after this.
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

/** A voice introduces itself, one at a time. Not into an open microphone, so it falls silent with the dialog. */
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
      // Without the sample, the choice stands all the same.
      audio.play().catch(() => {});
    },
  };
}

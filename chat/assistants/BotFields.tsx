// The settings of the assistant's Telegram bot: its token, and options that are visible while the bot is on.

import { useId } from 'react';
import type { UseFormReturn } from 'react-hook-form';
import { appConfig } from '~/foundation/config/appConfig';
import type { TextKey } from '~/foundation/format/translate';
import { type Translate, useLanguage } from '~/foundation/shell/language';
import { AppInput } from '~/foundation/ui/controls/AppInput';
import { AutoResizeTextarea } from '~/foundation/ui/controls/AutoResizeTextarea';
import { FormErrorText } from '~/foundation/ui/controls/FormErrorText';
import { Markup } from '~/foundation/ui/Markup';
import type { Assistant } from '../assistantTypes';
import styles from './AssistantEditor.module.css';
import { type AssistantFields, isBotToken, isDayCount, isRequestCount, MAX_THREAD_TTL_DAYS } from './assistantFields';
import { CalendarFields } from './CalendarFields';
import { CheckboxRow } from './CheckboxRow';
import { PopoverHint, TooltipHint } from './Hint';
import { TelegramAccessIdsInput } from './TelegramAccessIdsInput';
import { TokenInput } from './TokenInput';

/**
 * Limits only what can be typed or pasted. Whether the token is complete is decided by
 * `isBotToken`.
 */
const TOKEN_MAX_LENGTH = 150;
const START_TEXT_MAX_LENGTH = 4000;
const HINT_COLORS = { color: 'var(--hintInk)' };

/**
 * `timezone` and its setter only pass through to `CalendarFields`; all other settings here are
 * read from and written to `form`.
 */
interface BotFieldsProps {
  form: UseFormReturn<AssistantFields>;
  /**
   * Gives the bot's name for the link and the saved settings for `CalendarFields`. Without it, or
   * while it has no bot name, no link is shown.
   */
  assistant?: Assistant;
  timezone: string;
  onTimezoneChange: (timezone: string) => void;
}

/** Shows the settings of an assistant's Telegram bot. */
export function BotFields({ form, assistant, timezone, onTimezoneChange }: BotFieldsProps) {
  const { t } = useLanguage();
  // The fields for the first message and for the users add a suffix to this id, so each label
  // finds its own field.
  const id = useId();
  // `watch` renders the component again when either value changes, which makes the dependent
  // fields appear and disappear at once.
  const [token, isActive] = form.watch(['telegramToken', 'isTelegramBotActive']);
  // Enables the checkbox at the end. That row is outside the `isActive` blocks, because the user
  // needs it to turn the bot on again.
  const isValid = isBotToken(token);

  // `setValue` doesn't mark a field as changed by default. Without `shouldDirty`, a change of this
  // setting alone would not count as an unsaved change.
  const turnBot = (isOn: boolean) => form.setValue('isTelegramBotActive', isOn, { shouldDirty: true });
  /** Turns the bot on when the token is complete, otherwise off. */
  const followToken = (value: string) => turnBot(isBotToken(value));

  // Typing and focusing treat the token differently. Each change sets the bot on or off to match
  // the token, but focus only ever turns it on: a complete token turns the bot on again even after
  // the user has cleared the checkbox, and an incomplete one changes nothing.
  return (
    <>
      <div className={styles.field}>
        <PopoverHint of={t('chat:telegram_token')} heading={<label htmlFor={id}>{t('chat:telegram_token')}</label>}>
          <Markup of="chat:what_is_a_telegram_token" values={HINT_COLORS} />
        </PopoverHint>
        <TokenInput
          id={id}
          data-test-id="assistant_token"
          maxLength={TOKEN_MAX_LENGTH}
          placeholder={t('chat:enter_telegram_token')}
          {...form.register('telegramToken', { onChange: ({ target }) => followToken(target.value) })}
          onFocus={({ target }) => isBotToken(target.value) && followToken(target.value)}
        />
      </div>
      {isActive && (
        <>
          <NumberField form={form} name="maxRequestCount" label="chat:max_request_count" />
          <NumberField form={form} name="threadTtlDays" label="chat:max_thread_ttl_days" />
          <CheckboxRow
            hint={<TooltipHint text={t('chat:recognize_activation_checkbox')} />}
            label={t('chat:recognize_activate')}
            testId="assistant_recognize"
            isOn={form.watch('isRecognizeActive')}
            onChange={(isOn) => form.setValue('isRecognizeActive', isOn, { shouldDirty: true })}
          />
        </>
      )}
      {assistant?.telegramBotName && (
        <a
          className={styles.bot}
          href={`https://t.me/${encodeURIComponent(assistant.telegramBotName)}`}
          target="_blank"
          rel="noopener noreferrer"
        >
          @{assistant.telegramBotName}
        </a>
      )}
      {isActive && (
        <>
          <div className={styles.field}>
            <label htmlFor={`${id}-start`}>{t('chat:start_assistant_message')}</label>
            <AutoResizeTextarea
              id={`${id}-start`}
              className={styles.startText}
              minRows={3}
              maxLength={START_TEXT_MAX_LENGTH}
              placeholder={t('chat:start_assistant_message_placeholder')}
              {...form.register('startAssistantMessage')}
            />
          </div>
          <div className={styles.field}>
            <div className={styles.row}>
              <TooltipHint text={botHint(t)} />
              <label htmlFor={`${id}-users`}>{t('chat:access_telegram_ids')}</label>
            </div>
            <TelegramAccessIdsInput
              id={`${id}-users`}
              value={form.watch('telegramAccessIds')}
              onChange={(users) => form.setValue('telegramAccessIds', users, { shouldDirty: true })}
            />
          </div>
          <CalendarFields form={form} assistant={assistant} timezone={timezone} onTimezoneChange={onTimezoneChange} />
        </>
      )}
      <CheckboxRow
        hint={<TooltipHint text={t('chat:telegram_bot_activation_checkbox')} />}
        label={t(isActive ? 'chat:enabled' : 'chat:disabled')}
        testId="assistant_bot_active"
        isDisabled={!isValid}
        isOn={isActive}
        onChange={turnBot}
      />
    </>
  );
}

/**
 * Returns the explanation of the field for Telegram ids. Its last paragraph recommends the service's own bot, so that
 * paragraph is removed if the service has no bot.
 */
function botHint(t: Translate): string {
  // May be empty, in which case the text made on the next line contains a bare "@" and has to be
  // shortened.
  const { TELEGRAM_BOT_USERNAME: bot } = appConfig;
  const text = t('chat:get_telegram_id', { bot: `@${bot}` });
  // The `s` flag lets the dot match line breaks, so the match runs from the first blank line to
  // the end of the text: "A\n\nB" becomes "A". Translations must keep the recommendation behind
  // that blank line. A text without a blank line stays whole.
  return bot ? text : text.replace(/\n\n.*$/s, '');
}

/**
 * `name` is the form field, the key in `RULES` and a part of the test id, so a new number field
 * needs an entry in `RULES` too.
 */
interface NumberFieldProps {
  form: UseFormReturn<AssistantFields>;
  name: 'maxRequestCount' | 'threadTtlDays';
  label: TextKey;
}

/**
 * `as const` keeps each hint a literal key instead of a plain string, so that the type checker can
 * compare it with the known text keys.
 */
const RULES = {
  maxRequestCount: { hint: 'chat:what_is_a_max_request_count', isValid: isRequestCount },
  threadTtlDays: { hint: 'chat:what_is_a_thread_ttl_days', isValid: isDayCount },
} as const;

/**
 * Registers one number in the form and shows its error twice: as the state of the input and as
 * text below the row.
 */
function NumberField({ form, name, label }: NumberFieldProps) {
  const { t } = useLanguage();
  const id = useId();
  const { hint, isValid } = RULES[name];
  const error = form.formState.errors[name];

  // Returns true for a valid number, otherwise the message to show. An empty field gives
  // "required", and 0 or -5 gives "positive" if `isValid` refuses it. Any other refused number
  // gets the range.
  const validate = (value: number) => {
    if (isValid(value)) return true;
    // With `valueAsNumber`, an empty field arrives as NaN. This test must come before the
    // comparison below: `NaN <= 0` is false, so an empty field would get the range as its message.
    if (Number.isNaN(value)) return t('validation_error:required');
    return value <= 0 ? t('validation_error:positive') : `1 – ${MAX_THREAD_TTL_DAYS}`;
  };

  return (
    <div className={styles.field}>
      <div className={styles.row}>
        <PopoverHint of={t(label)}>
          <Markup of={hint} />
        </PopoverHint>
        <label htmlFor={id}>{t(label)}</label>
        <AppInput
          id={id}
          type="number"
          className={styles.number}
          placeholder="30"
          error={Boolean(error)}
          data-test-id={`assistant_${name}`}
          {...form.register(name, { valueAsNumber: true, validate })}
        />
      </div>
      <FormErrorText error={error} />
    </div>
  );
}

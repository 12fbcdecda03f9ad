// The settings of the calendar that the assistant's bot can read and write.
import { useId, useState } from 'react';
import type { UseFormReturn } from 'react-hook-form';
import { appConfig } from '~/foundation/config/appConfig';
import { useLanguage } from '~/foundation/shell/language';
import { AppInput } from '~/foundation/ui/controls/AppInput';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import { ChevronDownIcon } from '~/foundation/ui/icons/ChevronDownIcon';
import type { Assistant } from '../assistantTypes';
import styles from './AssistantEditor.module.css';
import { type AssistantFields, isCalendarComplete } from './assistantFields';
import { CheckboxRow } from './CheckboxRow';
import { HintSign, TooltipHint } from './Hint';
import { TimeZoneSelect } from './TimeZoneSelect';
import { TokenInput } from './TokenInput';

const MAX_LENGTH = 200;

interface CalendarFieldsProps {
  form: UseFormReturn<AssistantFields>;
  assistant?: Assistant;
  timezone: string;
  onTimezoneChange: (timezone: string) => void;
}

/** Shows the settings of the calendar that an assistant's bot can use. */
export function CalendarFields({ form, assistant, timezone, onTimezoneChange }: CalendarFieldsProps) {
  const { t } = useLanguage();
  const id = useId();
  const [isOpen, setIsOpen] = useState(false);
  const isActive = form.watch('isCalendarActive');
  const isComplete = isCalendarComplete(form.watch());
  const activationHint = t('chat:to_activate_calendar_enter_email_and_token');

  const turn = (isOn: boolean) => form.setValue('isCalendarActive', isOn, { shouldDirty: true });
  /**
   * Runs when the user changes the token. Turns the calendar on if the token and the email address are complete, and
   * off otherwise.
   */
  const followToken = () => turn(isCalendarComplete(form.getValues()));
  /**
   * Runs when the user changes the email address. Turns the calendar off if the email address or the token is
   * incomplete. Turns the calendar on if both are complete and the saved assistant uses the calendar.
   */
  const followEmail = () => {
    if (!isCalendarComplete(form.getValues())) turn(false);
    else if (assistant?.isCalendarActive) turn(true);
  };

  return (
    <div className={styles.field}>
      <div className={styles.row}>
        <TooltipHint text={t('chat:tooltip_calendar_work_telegram')} />
        <button
          type="button"
          className={styles.fold}
          aria-expanded={isOpen}
          data-test-id="assistant_calendar"
          onClick={() => setIsOpen(!isOpen)}
        >
          {t('chat:add_calendar')}
          <ChevronDownIcon size={18} color="currentColor" />
        </button>
        <a
          className={styles.guide}
          href={`${appConfig.ASSISTANT_GUIDE_URL}#setting-calendar`}
          target="_blank"
          rel="noopener noreferrer"
        >
          {t('chat:assistant_instructions')}
        </a>
      </div>
      {isOpen && (
        <div className={styles.calendar}>
          <div className={styles.field}>
            <label htmlFor={id}>{t('chat:choose_a_time_zone')}</label>
            <TimeZoneSelect id={id} selectedTimezone={timezone} setSelectedTimezone={onTimezoneChange} />
          </div>
          <fieldset className={styles.field}>
            <legend>{t('chat:email_and_token_calendar')}</legend>
            <AppInput
              type="email"
              maxLength={MAX_LENGTH}
              placeholder={t('common:email')}
              aria-label={t('common:email')}
              data-test-id="assistant_calendar_email"
              {...form.register('calendarEmail', { onChange: followEmail })}
            />
            <TokenInput
              maxLength={MAX_LENGTH}
              placeholder={t('chat:enter_the_calendar_token')}
              aria-label={t('chat:enter_the_calendar_token')}
              data-test-id="assistant_calendar_token"
              {...form.register('calendarToken', { onChange: followToken })}
              onFocus={() => isComplete && turn(true)}
            />
          </fieldset>
          {/* The whole row has the tooltip, because it says why the checkbox is disabled. */}
          <TouchTooltip label={activationHint}>
            <CheckboxRow
              hint={<HintSign aria-label={activationHint} />}
              label={t(isActive ? 'chat:calendar_enabled' : 'chat:calendar_disabled')}
              testId="assistant_calendar_active"
              isDisabled={!isComplete}
              isOn={isActive}
              onChange={turn}
            />
          </TouchTooltip>
        </div>
      )}
    </div>
  );
}

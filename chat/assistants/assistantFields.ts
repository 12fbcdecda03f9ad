// The fields of the assistant editor, their rules, and how they become settings.
import { toAsciiDigits } from '~/foundation/format/asciiDigits';
import type { Assistant, AssistantSettings } from '../assistantTypes';

/** The values of the form for an assistant. The model and the time zone are chosen outside of the form. */
export interface AssistantFields extends Omit<AssistantSettings, 'model' | 'timezone'> {
  calendarEmail: string;
  calendarToken: string;
}

export const DEFAULT_ASSISTANT_MODEL = 'gpt-4.1';
const DEFAULT_LIMIT = 30;
/** Limits how many days an assistant's bot can remember a conversation. */
export const MAX_THREAD_TTL_DAYS = 30;

/** Returns the form's values for an assistant, or for a new one. */
export const fieldsOf = (assistant?: Assistant): AssistantFields => ({
  name: assistant?.name ?? '',
  instructions: assistant?.instructions ?? '',
  telegramToken: assistant?.telegramToken ?? '',
  isTelegramBotActive: Boolean(assistant?.isTelegramBotActive) && isBotToken(assistant?.telegramToken ?? ''),
  isRecognizeActive: assistant?.isRecognizeActive ?? false,
  maxRequestCount: assistant?.maxRequestCount || DEFAULT_LIMIT,
  threadTtlDays: assistant?.threadTtlDays || DEFAULT_LIMIT,
  startAssistantMessage: assistant?.startAssistantMessage ?? '',
  telegramAccessIds: assistant?.telegramAccessIds ?? [],
  calendarEmail: assistant?.calendarEmail ?? '',
  calendarToken: assistant?.calendarToken ?? '',
  isCalendarActive: assistant?.isCalendarActive ?? false,
});

/**
 * Returns whether the text is a complete bot token. Spaces around the token may be pasted along, and are removed on
 * saving.
 */
export const isBotToken = (token: string): boolean => /^\d{8,10}:[\w-]{35}$/.test(token.trim());

/** Returns whether the number is valid as the limit of requests per day. */
export const isRequestCount = (count: number): boolean => count > 0;
/** Returns whether the number is valid as the time for which the bot remembers a conversation. */
export const isDayCount = (count: number): boolean => count >= 1 && count <= MAX_THREAD_TTL_DAYS;

/** Returns whether the form has an email address and a complete token for the calendar. */
export const isCalendarComplete = ({ calendarEmail, calendarToken }: AssistantFields): boolean =>
  /^[a-z]{16}$/.test(calendarToken.trim()) && calendarEmail.trim() !== '';

/**
 * Returns the settings to save. Replaces each invalid number with the stored one, or with the default. Only hidden
 * fields can contain invalid numbers, because the form doesn't check them.
 */
export function settingsOf(
  fields: AssistantFields,
  model: string,
  timezone: string,
  assistant?: Assistant,
): AssistantSettings {
  const stored = fieldsOf(assistant);
  return {
    ...fields,
    model,
    timezone,
    maxRequestCount: isRequestCount(fields.maxRequestCount) ? fields.maxRequestCount : stored.maxRequestCount,
    threadTtlDays: isDayCount(fields.threadTtlDays) ? fields.threadTtlDays : stored.threadTtlDays,
    telegramToken: fields.telegramToken.trim(),
    calendarEmail: fields.calendarEmail.trim() || null,
    calendarToken: fields.calendarToken.trim() || null,
  };
}

/** Returns the Telegram users who can use the bot, with the typed users added. Each word of `text` is one user. */
export const addTelegramUsers = (users: readonly string[], text: string): string[] => [
  // Splits the text at its spaces and doesn't just remove them, because two joined words could be a stranger's name.
  ...new Set([...users, ...toAsciiDigits(text).split(/\s+/).filter(Boolean)]),
];

const PROFILE_LINK = /^(?:https?:\/\/)?t\.me\/(?=.)/i;

/** Returns how a user is shown. A number is an id and stays as it is. Everything else is a name and gets an "@". */
export function telegramNameOf(user: string): string {
  const name = user.replace(PROFILE_LINK, '');
  return name.startsWith('@') || /^\d+$/.test(name) ? name : `@${name}`;
}

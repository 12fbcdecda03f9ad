// What the assistant editor asks for, and what becomes of it.
import { toAsciiDigits } from '~/foundation/format/asciiDigits';
import type { Assistant, AssistantSettings } from './types';

/** The form. Its model and time zone are chosen beside it. */
export interface AssistantFields extends Omit<AssistantSettings, 'model' | 'timezone'> {
  calendarEmail: string;
  calendarToken: string;
}

export const DEFAULT_ASSISTANT_MODEL = 'gpt-4.1';
const DEFAULT_LIMIT = 30;
export const MAX_THREAD_TTL_DAYS = 30;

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

/** Blanks come along when it is pasted, and are left out when it is saved. */
export const isBotToken = (token: string): boolean => /^\d{8,10}:[\w-]{35}$/.test(token.trim());

export const isRequestCount = (count: number): boolean => count > 0;
export const isDayCount = (count: number): boolean => count >= 1 && count <= MAX_THREAD_TTL_DAYS;

export const isCalendarComplete = ({ calendarEmail, calendarToken }: AssistantFields): boolean =>
  /^[a-z]{16}$/.test(calendarToken.trim()) && calendarEmail.trim() !== '';

/** A number that was left wrong while its field was out of sight gives way to the stored one. */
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

/** Adds what was typed, one entry for each word: this is a list of people, and a wrong one would let in a stranger. */
export const addTelegramUsers = (users: readonly string[], text: string): string[] => [
  ...new Set([...users, ...toAsciiDigits(text).split(/\s+/).filter(Boolean)]),
];

const PROFILE_LINK = /^(?:https?:\/\/)?t\.me\/(?=.)/i;

/** Numbers are ids, everything else is a name. */
export function telegramNameOf(user: string): string {
  const name = user.replace(PROFILE_LINK, '');
  return name.startsWith('@') || /^\d+$/.test(name) ? name : `@${name}`;
}

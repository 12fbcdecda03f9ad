// Assistants: chats with permanent instructions. An assistant can also answer in its own Telegram bot.

/** A document or web page on which an assistant bases its answers. */
export interface AssistantFile {
  id: number;
  name: string;
  fileUrl?: string | null;
  /** Only for web pages. */
  url?: string | null;
  /** Only for documents: the size in bytes, as text. */
  bytes?: string;
}

/** The settings of an assistant that the user can change. */
export interface AssistantSettings {
  name: string;
  instructions: string;
  model: string;
  telegramToken: string;
  isTelegramBotActive: boolean;
  /** The bot can read photos. */
  isRecognizeActive: boolean;
  /** How many requests each user of the bot can send per day. */
  maxRequestCount: number;
  /** How many days the bot remembers a conversation. */
  threadTtlDays: number;
  startAssistantMessage: string;
  /** Telegram names or ids of the people who can use the bot. If the list is empty, everyone can. */
  telegramAccessIds: string[];
  calendarEmail: string | null;
  calendarToken: string | null;
  timezone: string;
  isCalendarActive: boolean;
}

/** An assistant that the user has set up, as the service sends it. */
export interface Assistant extends Partial<AssistantSettings> {
  id: number;
  /** The id of the assistant's chat. */
  chatContextId: number;
  name: string;
  model: string;
  telegramBotName?: string | null;
  files?: AssistantFile[] | null;
}

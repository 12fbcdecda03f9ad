// Assistants: chats with standing instructions, which can also answer in a Telegram bot of their own.

/** A document or a page that an assistant answers from. */
export interface AssistantFile {
  id: number;
  name: string;
  fileUrl?: string | null;
  /** Pages only. */
  url?: string | null;
  /** Documents only: their size, as the form that uploaded them wrote it. */
  bytes?: string;
}

/** What its owner decides. */
export interface AssistantSettings {
  name: string;
  instructions: string;
  model: string;
  telegramToken: string;
  isTelegramBotActive: boolean;
  /** The bot looks at photos. */
  isRecognizeActive: boolean;
  /** Requests a day for each user of the bot. */
  maxRequestCount: number;
  /** How long the bot remembers a conversation. */
  threadTtlDays: number;
  startAssistantMessage: string;
  /** Names or ids in Telegram; without any the bot serves everyone. */
  telegramAccessIds: string[];
  calendarEmail: string | null;
  calendarToken: string | null;
  timezone: string;
  isCalendarActive: boolean;
}

export interface Assistant extends Partial<AssistantSettings> {
  id: number;
  /** The id of the assistant's chat. */
  chatContextId: number;
  name: string;
  model: string;
  telegramBotName?: string | null;
  files?: AssistantFile[];
}

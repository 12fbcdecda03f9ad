// What a message's copy button puts into the clipboard.
import { readSources, removeSourceNumbers, splitTrailingLinks } from '../answer/answerSources';
import { isSearchModel } from '../answer/searchModels';
import type { ChatMessage } from '../types';

/** Without the numbers and the list of a search model's sources. */
export function clipboardTextOf({ text, isAssistant, chatModel }: ChatMessage): string {
  if (!isAssistant || !isSearchModel(chatModel)) return text;
  return removeSourceNumbers(splitTrailingLinks(text).textWithoutLinks, readSources(text));
}

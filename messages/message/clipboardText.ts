// The text that a message's copy button puts into the clipboard.
import { readSources, removeSourceNumbers, splitTrailingLinks } from '../answer/answerSources';
import { parseBlocks } from '../answer/markdownBlocks';
import { isSearchModel } from '../answer/searchModels';
import type { ChatMessage } from '../types';

/** Returns the message's text. The answer of a search model loses its source numbers and its list of sources. */
export function clipboardTextOf({ text, isAssistant, chatModel }: ChatMessage): string {
  if (!isAssistant || !isSearchModel(chatModel)) return text;
  const last = parseBlocks(text).at(-1);
  // Addresses above the last paragraph aren't sources. They belong to the last item of a list.
  const sourcesStart = last?.kind === 'paragraph' ? last.start : text.length;
  const end = Math.max(sourcesStart, splitTrailingLinks(text).textWithoutLinks.length);
  return removeSourceNumbers(text.slice(0, end).trimEnd(), readSources(text));
}

// The text that a message's copy button puts into the clipboard.
import { readSources, removeSourceNumbers, splitTrailingLinks } from '../answer/answerSources';
import { parseBlocks } from '../answer/markdownBlocks';
import { isSearchModel } from '../answer/searchModels';
import type { ChatMessage } from '../types';

/** Returns the message's text. The answer of a search model loses its source numbers and its list of sources. */
export function clipboardTextOf({ text, isAssistant, chatModel }: ChatMessage): string {
  if (!isAssistant || !isSearchModel(chatModel)) return text;
  // The addresses at the end of a list belong to its last item. They aren't sources.
  const endsWithList = parseBlocks(text).at(-1)?.kind === 'list';
  return removeSourceNumbers(endsWithList ? text : splitTrailingLinks(text).textWithoutLinks, readSources(text));
}

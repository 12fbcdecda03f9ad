// What a message's copy button puts into the clipboard.
import { splitTrailingLinks } from '../answer/answerSources';
import { isSearchModel } from '../answer/searchModels';
import { LINK_TARGET } from '../answer/webAddress';
import type { ChatMessage } from '../types';

/** Code and inline code come first: there "[1]" belongs to the program. */
const CODE_OR_MARKER = new RegExp(
  `\`\`\`[\\s\\S]*?(?:\`\`\`|$)|\`[^\`\\n]*\`| ?\\[\\d+\\](?:${LINK_TARGET.source})?`,
  'gi',
);

const withoutMarkers = (text: string): string =>
  text.replace(CODE_OR_MARKER, (match) => (match.startsWith('`') ? match : ''));

/** Without the numbers and the list of a search model's sources. */
export function copyTextOf({ text, isAssistant, chatModel }: ChatMessage): string {
  if (!isAssistant || !isSearchModel(chatModel)) return text;
  return withoutMarkers(splitTrailingLinks(text).textWithoutLinks);
}

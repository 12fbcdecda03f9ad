// What a message's copy button puts into the clipboard.
import { isSearchModel } from '../answer/searchModels';
import type { ChatMessage } from '../types';

/** Code and inline code come first: there "[1]" belongs to the program. */
const CODE_OR_MARKER = /```[\s\S]*?(?:```|$)|`[^`\n]*`| ?\[\d+\](?:\(https?:[^)\s]*\))?/g;
const WEB_ADDRESS = /^https?:\/\/\S+$/i;

const withoutMarkers = (text: string): string =>
  text.replace(CODE_OR_MARKER, (match) => (match.startsWith('`') ? match : ''));

/** Leaves out the addresses that close the text; a text of nothing else stays as it is. */
function withoutSources(text: string): string {
  const lines = text.trimEnd().split('\n');
  while (WEB_ADDRESS.test(lines.at(-1)?.trim() ?? '')) lines.pop();
  return lines.join('\n').trimEnd() || text.trim();
}

export function copyTextOf({ text, isAssistant, chatModel }: ChatMessage): string {
  if (!isAssistant) return text;
  const answer = withoutSources(text);
  return isSearchModel(chatModel) ? withoutMarkers(answer) : answer;
}

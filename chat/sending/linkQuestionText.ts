import { translate } from '~/foundation/shell/language';

/** Asks whether the pages behind a message's links are to be read. */
export function linkQuestionText(links: readonly string[]): string {
  if (links.length === 1) return `${translate('common:consider_page_content')} ${links[0]}`;
  return [translate('chat:consider_pages_content', { linksCount: links.length }), ...links].join('\n');
}

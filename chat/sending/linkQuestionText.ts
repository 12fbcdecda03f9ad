import { translate } from '~/foundation/shell/language';

/** Returns the text that asks the user whether the service should read the pages behind a message's links. */
export function linkQuestionText(links: readonly string[]): string {
  if (links.length === 1) return `${translate('common:consider_page_content')} ${links[0]}`;
  return [translate('chat:consider_pages_content', { linksCount: links.length }), ...links].join('\n');
}

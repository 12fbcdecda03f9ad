import { useLanguage } from '~/foundation/shell/language';

/** Shows the web addresses that a gallery item's prompt contains, as links with a short text. */
export function PromptLinks({ links }: { links: readonly string[] }) {
  const { t } = useLanguage();
  return links.map((link, index) => (
    <a key={link} href={link} target="_blank" rel="noopener noreferrer">
      {t('image:original')}
      {links.length > 1 && ` ${index + 1}`}
    </a>
  ));
}

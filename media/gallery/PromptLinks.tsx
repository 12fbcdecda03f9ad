import { useLanguage } from '~/foundation/shell/language';

/** Shows the addresses of a prompt as links with short names. */
export function PromptLinks({ links }: { links: readonly string[] }) {
  const { t } = useLanguage();
  return links.map((link, index) => (
    <a key={link} href={link} target="_blank" rel="noopener noreferrer">
      {t('image:original')}
      {links.length > 1 && ` ${index + 1}`}
    </a>
  ));
}

/*
 * Shows its children, or the standard text if there are none. The standard text is what gets
 * announced in both cases.
 */
import type { ReactNode } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { useAnnouncement } from './announcements';

/** Says that a search has no results. */
export function NothingFound({ className, children }: { className?: string; children?: ReactNode }) {
  const { t } = useLanguage();
  const text = t('image:no_results');
  useAnnouncement(text);
  return <p className={className}>{children ?? text}</p>;
}

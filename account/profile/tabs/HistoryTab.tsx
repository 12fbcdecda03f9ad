/*
 * Shows the request history as a table with a choice of period above it and the loading, empty,
 * failed and load-more states below. Rows, flags and handlers come from `useShownHistory`, and
 * this tab keeps no state of its own. `HistoryRow` turns each entry into localized cells, using
 * `KINDS` for the icon and name of its type.
 */
import { Loader } from '@mantine/core';
import type { ComponentType } from 'react';
import { formatDay, formatTime } from '~/foundation/format/dates';
import type { TextKey } from '~/foundation/format/translate';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import { ChatBubblesIcon } from '~/foundation/ui/icons/ChatBubblesIcon';
import { DocumentClockIcon } from '~/foundation/ui/icons/DocumentClockIcon';
import { ImageIcon } from '~/foundation/ui/icons/ImageIcon';
import type { IconProps } from '~/foundation/ui/icons/LineIcon';
import { SoundWaveIcon } from '~/foundation/ui/icons/SoundWaveIcon';
import { PickerSelect } from '~/models/picker/PickerSelect';
import type { RequestHistoryEntry } from '../../profileApi';
import { CalendarIcon, VideoIcon } from '../../profileIcons';
import { EmptyState } from '../EmptyState';
import styles from './HistoryTab.module.css';
import { type HistoryPeriod, useShownHistory } from './requestHistory';

/**
 * Each pair holds a length in days and its text. The options appear in this order, and the number
 * is what `choosePeriod` receives.
 */
const PERIODS: [HistoryPeriod, text: TextKey][] = [
  [1, 'profile:last_day'],
  [7, 'profile:last_week'],
  [14, 'profile:last_two_weeks'],
  [30, 'profile:last_month'],
  [60, 'profile:last_two_months'],
  [90, 'profile:last_three_months'],
];

/**
 * Keyed by the `type` of a history entry. A type that isn't listed still gets a row, because
 * `HistoryRow` has a fallback.
 */
const KINDS = new Map<string, { text: TextKey; Icon: ComponentType<IconProps> }>([
  ['text', { text: 'profile:text', Icon: ChatBubblesIcon }],
  ['photo', { text: 'profile:image', Icon: ImageIcon }],
  ['video', { text: 'profile:video', Icon: VideoIcon }],
  ['realtime', { text: 'common:assistant_voice', Icon: SoundWaveIcon }],
]);

/** The tab that lists what the user has spent their requests to AI models on. */
export default function RequestHistoryTab() {
  const { t } = useLanguage();
  const { rows, hasMore, period, isLoading, hasFailed, loadFirst, choosePeriod, loadMore } = useShownHistory();
  // The picker works with string values, so 7 becomes '7' here and `onChange` turns it back into
  // 7. The cast to `HistoryPeriod` there relies on the options coming only from `PERIODS`.
  const options = PERIODS.map(([days, text]) => ({ value: String(days), label: t(text) }));

  // With no rows, the tab shows a loader while loading and the empty state only after a load that
  // didn't fail, so an error isn't mistaken for an empty history. Once there are rows, they stay
  // visible while more are loading, and the button shows the progress instead. A failure adds a
  // reload button, which calls `loadFirst`.
  return (
    <>
      <h2 className={styles.title}>{t('profile:history_requests_deduction')}</h2>
      <div className={styles.period}>
        <PickerSelect
          options={options}
          value={String(period)}
          icon={<CalendarIcon size="18px" />}
          onChange={(days) => choosePeriod(Number(days) as HistoryPeriod)}
        />
      </div>
      <table className={styles.table} aria-busy={isLoading}>
        <thead>
          <tr>
            <th>{t('profile:date')}</th>
            <th>{t('profile:time')}</th>
            <th>{t('profile:type_ai')}</th>
            <th>{t('profile:expense')}</th>
            <th>{t('profile:source')}</th>
          </tr>
        </thead>
        <tbody>
          {rows.map((entry, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: entries have no ids, and `loadMore` adds rows at the end.
            <HistoryRow key={index} entry={entry} />
          ))}
        </tbody>
      </table>
      {rows.length === 0 && isLoading && <Loader className={styles.loader} />}
      {rows.length === 0 && !isLoading && !hasFailed && (
        <EmptyState
          Icon={DocumentClockIcon}
          title={t('profile:history_default_page_title')}
          text={t('profile:history_default_page_description')}
        />
      )}
      {hasFailed && (
        <AppButton className={styles.more} onClick={loadFirst}>
          {t('common:reload')}
        </AppButton>
      )}
      {hasMore && (
        <AppButton className={styles.more} loading={isLoading} onClick={loadMore}>
          {t('profile:load_more')}
        </AppButton>
      )}
    </>
  );
}

/**
 * Any source other than 'EXTRA_REQUESTS' is shown as paid from the plan.
 */
function HistoryRow({ entry: { createdAt, type, count, source } }: { entry: RequestHistoryEntry }) {
  const { t, locale } = useLanguage();
  // For an unlisted type this is undefined: the row then uses the name for text requests and
  // leaves out the icon.
  const kind = KINDS.get(type);
  const kindText = t(kind?.text ?? 'profile:text');
  return (
    <tr>
      <td>{formatDay(createdAt, locale)}</td>
      <td>{formatTime(createdAt, locale)}</td>
      <td>
        <TouchTooltip label={kindText}>
          <span className={styles.kind}>
            {kind && <kind.Icon size="18px" />}
            <span>{kindText}</span>
          </span>
        </TouchTooltip>
      </td>
      <td>{count}</td>
      <td>{t(source === 'EXTRA_REQUESTS' ? 'profile:purchased_requests' : 'profile:tariff_plan')}</td>
    </tr>
  );
}

// Arranges the panes of the window in which the user asks several models at once. On small screens, the user swipes
// from pane to pane.
import { useEffect, useRef, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { ChevronLeftIcon } from '~/foundation/ui/icons/ChevronLeftIcon';
import { ChevronRightLineIcon } from '~/foundation/ui/icons/ChevronRightLineIcon';
import { useIsNarrow } from '~/foundation/ui/screen';
import { ModelPane, type PaneActions, PaneHeader } from './ModelPane';
import styles from './PaneRow.module.css';

/** Shows chats with different models, each in its own pane: as a grid, or on small screens in one row. */
export function PaneRow({ chatKeys, ...actions }: PaneActions & { chatKeys: readonly string[] }) {
  const { t } = useLanguage();
  const row = useRef<HTMLDivElement>(null);
  const isNarrow = useIsNarrow();
  const [place, setPlace] = useState(0);
  const last = chatKeys.length - 1;
  const shown = Math.min(place, last);

  // This row replaces `FirstQuestion`, where the user has asked the question. The button that had the focus there is
  // gone, so the row takes the focus, unless the user is writing.
  useEffect(() => {
    if (!document.activeElement?.matches('textarea')) row.current?.focus({ preventScroll: true });
  }, []);

  const follow = () => {
    const { scrollLeft, clientWidth } = row.current as HTMLDivElement;
    setPlace(Math.round(Math.abs(scrollLeft) / clientWidth));
  };
  // Firefox can move the row back to its first pane without a scroll event when the window becomes wide. The buttons
  // would then belong to another pane than the one on the screen.
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a new layout moves the row without an event
  useEffect(follow, [isNarrow]);

  const goTo = (next: number) => row.current?.children[next]?.scrollIntoView({ inline: 'start', block: 'nearest' });

  return (
    <>
      <div ref={row} tabIndex={-1} className={styles.row} data-count={chatKeys.length} onScroll={follow}>
        {chatKeys.map((chatKey) => (
          <ModelPane key={chatKey} chatKey={chatKey} {...actions} />
        ))}
      </div>
      {isNarrow && (
        <nav className={styles.steps} aria-label={t('chat:use_multi_model')}>
          <IconButton size={44} label={t('common:back')} disabled={shown === 0} onClick={() => goTo(shown - 1)}>
            <ChevronLeftIcon size="24px" color="currentColor" />
          </IconButton>
          {/* With the key, each pane has its own buttons, so that a double click on "Delete" deletes only one chat. */}
          <PaneHeader key={chatKeys[shown]} chatKey={chatKeys[shown] ?? ''} {...actions} />
          <IconButton size={44} label={t('common:next')} disabled={shown === last} onClick={() => goTo(shown + 1)}>
            <ChevronRightLineIcon size="24px" color="currentColor" />
          </IconButton>
        </nav>
      )}
    </>
  );
}

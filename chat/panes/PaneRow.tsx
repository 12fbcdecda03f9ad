// Arranges the panes of the window in which the user asks several models at once. On small screens, the user swipes
// from pane to pane.
import { useEffect, useRef, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { ChevronLeftIcon } from '~/foundation/ui/icons/ChevronLeftIcon';
import { ChevronRightLineIcon } from '~/foundation/ui/icons/ChevronRightLineIcon';
import { ModelPane, type PaneActions } from './ModelPane';
import styles from './PaneRow.module.css';

/** Shows chats with different models, each in its own pane: as a grid, or on small screens in one row. */
export function PaneRow({ chatKeys, ...actions }: PaneActions & { chatKeys: readonly string[] }) {
  const { t } = useLanguage();
  const row = useRef<HTMLDivElement>(null);
  const [shown, setShown] = useState(0);

  // This row replaces `FirstQuestion`, where the user has asked the question. The button that had the focus there is
  // gone, so the row takes the focus, unless the user is writing.
  useEffect(() => {
    if (!document.activeElement?.matches('textarea')) row.current?.focus({ preventScroll: true });
  }, []);

  const follow = () => {
    const { scrollLeft, clientWidth } = row.current as HTMLDivElement;
    setShown(Math.round(Math.abs(scrollLeft) / clientWidth));
  };
  const goTo = (place: number) => row.current?.children[place]?.scrollIntoView({ inline: 'start', block: 'nearest' });

  return (
    <>
      <div ref={row} tabIndex={-1} className={styles.row} data-count={chatKeys.length} onScroll={follow}>
        {chatKeys.map((chatKey) => (
          <ModelPane key={chatKey} chatKey={chatKey} {...actions} />
        ))}
      </div>
      {chatKeys.length > 1 && (
        <nav className={styles.steps} aria-label={t('chat:use_multi_model')}>
          <IconButton size={44} label={t('common:back')} disabled={shown === 0} onClick={() => goTo(shown - 1)}>
            <ChevronLeftIcon size="24px" color="currentColor" />
          </IconButton>
          <span>
            {Math.min(shown + 1, chatKeys.length)} / {chatKeys.length}
          </span>
          <IconButton
            size={44}
            label={t('common:next')}
            disabled={shown >= chatKeys.length - 1}
            onClick={() => goTo(shown + 1)}
          >
            <ChevronRightLineIcon size="24px" color="currentColor" />
          </IconButton>
        </nav>
      )}
    </>
  );
}

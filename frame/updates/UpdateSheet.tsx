/*
 * Shows one update in a drawer at the bottom of the screen, with a main button that follows the
 * update's progress. The sheet keeps no update state: everything comes in as props, and
 * downloading, installing and closing go back through callbacks. `UpdateSheet` derives a look from
 * the status and type, which selects the icon, title and details, while `MainButton` goes by the
 * status itself. A mandatory update switches off each way to close the sheet.
 */
import { Drawer, FocusTrap, Loader } from '@mantine/core';
import type { PointerEvent } from 'react';
import { formatLongDay } from '~/foundation/format/dates';
import { nativeBridge } from '~/foundation/native/nativeBridge';
import { useLanguage } from '~/foundation/shell/language';
import { useIsDialogInert } from '~/foundation/ui/controls/autoOpen';
import { useDialogStack } from '~/foundation/ui/controls/openDialogs';
import { PrimaryButton } from '~/foundation/ui/controls/PrimaryButton';
import { ArrowUpCircleIcon } from '~/foundation/ui/icons/ArrowUpCircleIcon';
import { DownloadIcon } from '~/foundation/ui/icons/DownloadIcon';
import { LightningIcon } from '~/foundation/ui/icons/LightningIcon';
import { RefreshIcon } from '~/foundation/ui/icons/RefreshIcon';
import { WarningTriangleIcon } from '~/foundation/ui/icons/WarningTriangleIcon';
import type { UpdateInfo, UpdateStatus, UpdateType } from './appUpdates';
import styles from './UpdateSheet.module.css';
import { useDragToClose } from './useDragToClose';

interface UpdateSheetProps {
  isOpen: boolean;
  onClose: () => void;
  updateInfo: UpdateInfo;
  status: UpdateStatus;
  /**
   * With null the sheet takes the native look, but leaves out the line with version and build.
   */
  updateType: UpdateType | null;
  progress: number;
  /** Why the last check, download or installation has failed. */
  error?: string | null;
  /**
   * Also called by the retry button after an error.
   */
  onDownload: () => void;
  onInstall: () => void;
}

/**
 * The keys are also the type of `look` in `Details`, where any look other than `error` and `live`
 * gets the native text. A new look therefore needs its own branch there.
 */
const LOOKS = {
  error: { Icon: WarningTriangleIcon, title: 'common:update_error_title' },
  live: { Icon: LightningIcon, title: 'common:live_update_title' },
  native: { Icon: ArrowUpCircleIcon, title: 'common:update_available_title' },
} as const;

/**
 * Marks a text that is longer than its card, because a drag there scrolls the text and doesn't move the sheet. The style
 * sheet needs the mark before the drag begins.
 */
function markLongText(card: HTMLElement | null) {
  // The second argument also removes an outdated mark: heights of 300 and 200 set it, 200 and 200
  // clear it. React passes null when the element goes away, and then nothing happens.
  card?.toggleAttribute('data-long', card.scrollHeight > card.clientHeight);
}

/**
 * The drag handlers sit on the sheet around the card, so stopping the event here keeps a drag from
 * starting. `currentTarget` is the card, even if the finger touches a paragraph inside it. On a
 * short text the event passes, and the sheet moves.
 */
function keepDragForScrolling(event: PointerEvent<HTMLElement>) {
  if (event.currentTarget.hasAttribute('data-long')) event.stopPropagation();
}

/** Offers an update in a sheet at the bottom of the phone's screen. */
export function UpdateSheet(props: UpdateSheetProps) {
  const { isOpen, onClose, updateInfo, status, updateType, error } = props;
  const { t } = useLanguage();
  // The hook gets `onClose` without a check for mandatory updates. What protects those is that
  // `dragHandlers` are attached only if `canClose` is true.
  const { distance, isDragging, dragHandlers } = useDragToClose(onClose);
  const canClose = !updateInfo.mandatory;
  // While this is true, the sheet is already drawn but takes no input. It then must not trap the
  // focus or count as an open dialog, or the user could operate neither the sheet nor the page.
  const isComing = useIsDialogInert(isOpen);
  // Escape closes the sheet only if it is the topmost dialog. The callback checks `canClose`
  // itself, because it calls `onClose` directly and so bypasses the settings of the drawer.
  const isOnTop = useDialogStack(isOpen && !isComing, () => canClose && onClose());
  // An error wins over the type: a failed live update looks like an error. A type of null falls
  // through to `native`.
  const look = status === 'error' ? 'error' : updateType === 'live' ? 'live' : 'native';
  const { Icon, title } = LOOKS[look];

  // Clicks outside, Escape, the drag and the later button each depend on `canClose`, so a new way
  // to close needs the same condition. During a download only the later button disappears, and the
  // other ways still work. `|| undefined` leaves a data attribute out, where false would be
  // written as the text "false" and still match a selector for the attribute.
  return (
    <Drawer.Root
      opened={isOpen}
      onClose={onClose}
      position="bottom"
      size="auto"
      inert={isComing}
      trapFocus={!isComing}
      closeOnClickOutside={canClose}
      closeOnEscape={canClose && isOnTop}
      transitionProps={{ duration: 350, timingFunction: 'cubic-bezier(0.22, 1, 0.36, 1)' }}
    >
      <Drawer.Overlay color="#000" backgroundOpacity={0.48} blur={4} />
      <Drawer.Content
        classNames={{ content: styles.sheet }}
        styles={{ content: { translate: `0 ${distance}px` } }}
        data-dragging={isDragging || undefined}
        data-draggable={canClose || undefined}
        {...(canClose && dragHandlers)}
      >
        <FocusTrap.InitialFocus />
        <div className={styles.head}>
          {canClose && <div className={styles.handle} />}
          <div className={styles.tile} data-look={look}>
            <Icon size="32px" color="currentColor" />
          </div>
          <Drawer.Title className={styles.title}>{t(title)}</Drawer.Title>
          {updateType === 'native' && (
            <p className={styles.version}>
              {t('common:version')} {updateInfo.versionName} ({t('common:build')} {updateInfo.versionCode})
            </p>
          )}
        </div>

        {/* A new function for each render, so that React calls it again when the text changes. */}
        <div className={styles.details} ref={(card) => markLongText(card)} onPointerDown={keepDragForScrolling}>
          <Details look={look} updateInfo={updateInfo} />
        </div>

        <div className={styles.actions}>
          {status === 'ready' && error && (
            <p className={styles.problem} role="alert">
              {error}
            </p>
          )}
          <MainButton {...props} />
          {canClose && status !== 'downloading' && (
            <button type="button" className={styles.later} onClick={onClose}>
              {t(status === 'error' ? 'common:close' : 'common:remind_me_later')}
            </button>
          )}
          {!canClose && <p className={styles.mandatory}>{t('common:mandatory_update_badge')}</p>}
        </div>
      </Drawer.Content>
    </Drawer.Root>
  );
}

/**
 * Takes the look instead of the status, so that the text always fits the icon and title above it.
 */
function Details({ look, updateInfo }: { look: keyof typeof LOOKS; updateInfo: UpdateInfo }) {
  const { t, locale } = useLanguage();

  if (look === 'error') return <p className={styles.explanation}>{t('common:update_error_description')}</p>;
  if (look === 'live') {
    // The English text appears only if `t` returns nothing for the key.
    const description =
      t('common:live_update_description') ||
      'A new version is available with improvements and fixes. It installs instantly.';
    return <p className={styles.card}>{description}</p>;
  }

  // Without notes the whole section is left out, heading included. The size is divided by 1024 ×
  // 1024, so 15_938_355 bytes become 15.2 MB.
  const { notes, publishedAt, apk } = updateInfo;
  return (
    <>
      {notes && (
        <section className={styles.card}>
          <h3>{t('common:whats_new')}</h3>
          <p className={styles.notes}>{notes}</p>
        </section>
      )}
      <p className={styles.facts}>
        <span>{formatLongDay(publishedAt, locale)}</span>
        <span>{(apk.sizeBytes / 1_048_576).toFixed(1)} MB</span>
      </p>
    </>
  );
}

/**
 * Receives all props of the sheet, and picks one button by status. Each status other than `ready`
 * and `downloading` ends at the download button.
 */
function MainButton({ status, updateType, progress, onDownload, onInstall }: UpdateSheetProps) {
  const { t } = useLanguage();
  const look = { h: 56, bg: 'var(--brand500)', color: 'var(--white01)' };

  // An error can occur in this status too. The sheet then shows its text above the button, which
  // stays for another try.
  if (status === 'ready') {
    const isLive = updateType === 'live';
    // iPhones don't allow an application to close itself, so the user has to restart it.
    if (isLive && nativeBridge().platform === 'ios') {
      return (
        <p className={styles.reopen} role="status">
          <RefreshIcon color="currentColor" /> {t('common:restart_to_apply')} Tavrin
        </p>
      );
    }
    // Both types call the same `onInstall`, and only the label and icon differ.
    return (
      <PrimaryButton {...look} onClick={onInstall} leftSection={isLive && <RefreshIcon color="currentColor" />}>
        {t(isLive ? 'common:restart_to_apply' : 'common:install')}
      </PrimaryButton>
    );
  }
  // `aria-disabled` keeps the button focusable, unlike `disabled`, but doesn't block clicks. That
  // is why no `onClick` is passed here.
  if (status === 'downloading') {
    return (
      <PrimaryButton {...look} aria-disabled aria-busy leftSection={<Loader size="sm" mr={4} color="currentColor" />}>
        {t('common:downloading')} {progress}%
      </PrimaryButton>
    );
  }
  return (
    <PrimaryButton {...look} onClick={onDownload} leftSection={<DownloadIcon color="currentColor" />}>
      {t(status === 'error' ? 'common:retry_again' : 'common:download_update')}
    </PrimaryButton>
  );
}

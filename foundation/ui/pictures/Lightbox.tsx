// Shows pictures and films over the page, on a dark background.
import { type MantineTransition, Modal } from '@mantine/core';
import { useDidUpdate } from '@mantine/hooks';
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { announce, DialogAnnouncementRegion } from '../announcements';
import { useDialogStack } from '../controls/openDialogs';
import { useFocusFallback } from '../controls/restoreFocus';
import { ChevronLeftIcon } from '../icons/ChevronLeftIcon';
import { ChevronRightLineIcon } from '../icons/ChevronRightLineIcon';
import { CloseIcon } from '../icons/CloseIcon';
import styles from './Lightbox.module.css';
import { isPictureZoomed } from './ZoomablePicture';

/** Functions that open the previous and next picture. If one of them is missing, its button isn't shown. */
export interface LightboxSteps {
  onPrevious?: () => void;
  onNext?: () => void;
  isNextLoading?: boolean;
  /**
   * Identifies the shown picture. When this id changes, the label is announced, even if the label is still the same.
   */
  shownId?: string;
}

/** How many characters of a picture's description are announced. Users can read the whole text in the dialog. */
const MAX_ANNOUNCED_LENGTH = 100;

interface LightboxProps {
  isOpen: boolean;
  onClose: () => void;
  /** Describes the picture for screen readers. */
  label: string;
  /** The arrow keys call these functions, too. */
  steps?: LightboxSteps;
  /**
   * True if the content has its own background. This content slides in from below, and the close button stands in its
   * corner. On narrow screens, it stands at the lower edge.
   */
  isSheet?: boolean;
  /** How the content appears. */
  transition?: MantineTransition;
  className?: string;
  children: ReactNode;
}

/** Shows a picture or film over the page, with buttons for the previous and next one. */
export function Lightbox({ isOpen, onClose, label, steps = {}, children, ...look }: LightboxProps) {
  const { isSheet = false, transition = isSheet ? 'slide-up' : 'fade-down', className } = look;
  const { t } = useLanguage();
  // Opens only after mounting, so that the opening is animated even if the component is mounted with `isOpen`.
  const [isMounted, setIsMounted] = useState(false);
  useEffect(() => setIsMounted(true), []);
  useFocusReturn(isOpen);
  const isOnTop = useDialogStack(isOpen && isMounted, onClose);
  useArrowKeys(steps, isOpen && isOnTop);
  const closeButtonRef = useFocusFallback(!steps.onPrevious, !steps.onNext);
  useDidUpdate(() => announce(label.slice(0, MAX_ANNOUNCED_LENGTH)), [steps.shownId]);

  const closeButton = (
    <IconButton
      ref={closeButtonRef}
      size={40}
      className={styles.close}
      data-autofocus
      label={t('common:close')}
      onClick={onClose}
    >
      <CloseIcon size="20px" color="currentColor" />
    </IconButton>
  );

  return (
    <Modal.Root
      opened={isOpen && isMounted}
      // An enlarged picture covers this dialog. The click or key that closes that picture must not close this dialog
      // too.
      onClose={() => !isPictureZoomed() && onClose()}
      closeOnEscape={isOnTop}
      returnFocus={false}
      fullScreen
      transitionProps={{ transition, duration: 200 }}
      classNames={{ content: styles.content }}
    >
      <Modal.Overlay color="#000" backgroundOpacity={0.72} blur={12} />
      <Modal.Content aria-label={label} data-sheet={isSheet || undefined} className={className}>
        {isOnTop && <DialogAnnouncementRegion />}
        {/* biome-ignore lint/a11y/noStaticElementInteractions: a click beside the picture does the same as Escape */}
        {/* biome-ignore lint/a11y/useKeyWithClickEvents: Escape does the same */}
        <div className={styles.stage} onClick={({ target, currentTarget }) => target === currentTarget && onClose()}>
          {isSheet ? (
            <div className={styles.sheet}>
              {children}
              {closeButton}
            </div>
          ) : (
            children
          )}
        </div>
        <StepButton side="previous" label={t('common:back')} onClick={steps.onPrevious} />
        <StepButton side="next" label={t('common:next')} onClick={steps.onNext} isLoading={steps.isNextLoading} />
        {!isSheet && closeButton}
      </Modal.Content>
    </Modal.Root>
  );
}

/** Returns the focus to the opener. Mantine only does so when a dialog closes, but many are unmounted while open. */
function useFocusReturn(isOpen: boolean): void {
  useEffect(() => {
    const opener = document.activeElement;
    if (!isOpen || !(opener instanceof HTMLElement)) return;
    return () => opener.focus({ preventScroll: true });
  }, [isOpen]);
}

interface StepButtonProps {
  side: 'previous' | 'next';
  label: string;
  onClick?: () => void;
  isLoading?: boolean;
}

function StepButton({ side, label, onClick, isLoading }: StepButtonProps) {
  if (!onClick) return null;
  const Icon = side === 'next' ? ChevronRightLineIcon : ChevronLeftIcon;
  return (
    <IconButton
      size={40}
      className={styles.step}
      data-side={side}
      label={label}
      aria-busy={isLoading || undefined}
      disabled={isLoading}
      onClick={onClick}
    >
      <Icon size="24px" color="currentColor" />
    </IconButton>
  );
}

/** Tells whether an element needs the arrow keys itself: to move the cursor in a text, or to seek in a film. */
const usesArrows = (target: EventTarget | null) =>
  target instanceof Element && target.matches('input, textarea, video, [contenteditable]');

function useArrowKeys({ onPrevious, onNext, isNextLoading }: LightboxSteps, isListening: boolean): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.altKey || event.ctrlKey || event.metaKey || usesArrows(event.target) || isPictureZoomed()) return;
    if (event.key === 'ArrowRight' && !isNextLoading) onNext?.();
    if (event.key === 'ArrowLeft') onPrevious?.();
  });

  useEffect(() => {
    if (!isListening) return;
    const listen = (event: KeyboardEvent) => onKeyDown(event);
    window.addEventListener('keydown', listen);
    return () => window.removeEventListener('keydown', listen);
  }, [isListening]);
}

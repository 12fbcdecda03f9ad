// The dark stage on which pictures and films are looked at, over the page.
import { Modal } from '@mantine/core';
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

/** The way to the neighbours of what is shown. At an end one of them is missing. */
export interface LightboxSteps {
  onPrevious?: () => void;
  onNext?: () => void;
  isNextLoading?: boolean;
  /** What is shown: a neighbour may have the same name. */
  from?: string;
}

/** In letters. Whoever wants more of a long description reads it in its place. */
const SAID_LENGTH = 100;

interface LightboxProps {
  isOpen: boolean;
  onClose: () => void;
  /** What is shown, for those who can't see it. */
  label: string;
  /** Also reached by the arrow keys. */
  steps?: LightboxSteps;
  /** What is shown has a surface of its own, which rises from the lower edge of a narrow screen. */
  isSheet?: boolean;
  children: ReactNode;
}

export function Lightbox({ isOpen, onClose, label, steps = {}, isSheet = false, children }: LightboxProps) {
  const { t } = useLanguage();
  // Opened only now, it moves in also where it is mounted by its opening.
  const [isMounted, setIsMounted] = useState(false);
  useEffect(() => setIsMounted(true), []);
  useFocusReturn(isOpen);
  const isOnTop = useDialogStack(isOpen && isMounted, onClose);
  useArrowKeys(steps, isOpen && isOnTop);
  const closeButton = useFocusFallback(!steps.onPrevious, !steps.onNext);
  useDidUpdate(() => announce(label.slice(0, SAID_LENGTH)), [steps.from]);

  return (
    <Modal.Root
      opened={isOpen && isMounted}
      // The zoomed picture lies over all this and has its own way out.
      onClose={() => !isPictureZoomed() && onClose()}
      closeOnEscape={isOnTop}
      returnFocus={false}
      fullScreen
      classNames={{ content: styles.content }}
    >
      <Modal.Overlay color="#000" backgroundOpacity={0.72} blur={12} />
      <Modal.Content aria-label={label} data-sheet={isSheet || undefined}>
        {isOnTop && <DialogAnnouncementRegion />}
        {/* biome-ignore lint/a11y/noStaticElementInteractions: a press beside what is shown does as Escape does */}
        {/* biome-ignore lint/a11y/useKeyWithClickEvents: the same */}
        <div className={styles.stage} onClick={({ target, currentTarget }) => target === currentTarget && onClose()}>
          {children}
        </div>
        <StepButton side="previous" label={t('common:back')} onClick={steps.onPrevious} />
        <StepButton side="next" label={t('common:next')} onClick={steps.onNext} isLoading={steps.isNextLoading} />
        <IconButton
          ref={closeButton}
          size={40}
          className={styles.close}
          data-autofocus
          label={t('common:close')}
          onClick={onClose}
        >
          <CloseIcon size="20px" color="currentColor" />
        </IconButton>
      </Modal.Content>
    </Modal.Root>
  );
}

/** The kit gives the focus back only from dialogs that it has seen closed, and many are unmounted instead. */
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

/** Arrows move the cursor in a text and the time of a film: there they are not ours. */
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

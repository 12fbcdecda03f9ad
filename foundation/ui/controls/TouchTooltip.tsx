import type { TooltipProps } from '@mantine/core';
import { type FocusEvent, type PointerEvent, type ReactNode, Suspense, useEffect, useRef, useState } from 'react';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { lazyOptional } from '../lateParts/lazyPart';
import styles from './TouchTooltip.module.css';

const Tooltip = lazyOptional(() => import('./kitTooltip'));

type TouchTooltipProps = Omit<TooltipProps, 'children' | 'opened' | 'defaultOpened'> & {
  children: ReactNode;
  /** False if the tooltip only names its button. It would cover what the same tap opens. */
  opensByTap?: boolean;
};

/** A tooltip that opens by hovering or keyboard focus, and by a tap on touch screens and in the phone app. */
export function TouchTooltip({ children, openDelay = 0, opensByTap = true, ...others }: TouchTooltipProps) {
  const [isOpen, setIsOpen] = useState(false);
  const wrapper = useRef<HTMLSpanElement>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  /**
   * True if the last press was a tap. After a tap, browsers simulate a mouse that enters the element, clicks, and may
   * leave the element at once. So after a tap, only the click opens the tooltip.
   */
  const isTapped = useRef(false);
  const isToggledByTap = isNativePlatform() && opensByTap;

  useEffect(() => () => clearTimeout(timer.current), []);

  useEffect(() => {
    if (!isOpen) return;
    const closeOutside = (event: Event) => {
      if (!wrapper.current?.contains(event.target as Node)) setIsOpen(false);
    };
    document.addEventListener('touchstart', closeOutside);
    document.addEventListener('mousedown', closeOutside);
    return () => {
      document.removeEventListener('touchstart', closeOutside);
      document.removeEventListener('mousedown', closeOutside);
    };
  }, [isOpen]);

  const triggers = isToggledByTap
    ? { onClick: () => setIsOpen((open) => !open) }
    : {
        onPointerEnter: ({ pointerType }: PointerEvent) => {
          if (pointerType === 'touch') return;
          if (openDelay > 0) timer.current = setTimeout(setIsOpen, openDelay, true);
          else setIsOpen(true);
        },
        onPointerLeave: ({ pointerType }: PointerEvent) => {
          if (pointerType === 'touch') return;
          clearTimeout(timer.current);
          setIsOpen(false);
        },
        onPointerDown: ({ pointerType }: PointerEvent) => {
          isTapped.current = pointerType === 'touch';
        },
        onClick: () => opensByTap && isTapped.current && setIsOpen(true),
        onFocus: ({ target }: FocusEvent) => {
          if (!target.matches(':focus-visible')) return setIsOpen(false);
          setIsOpen(opensByTap || !isTapped.current);
          // The next visible focus comes from the keyboard, unless the user taps again.
          if (!opensByTap) isTapped.current = false;
        },
        onBlur: () => setIsOpen(false),
      };

  // A long table has hundreds of tooltips, so a closed one renders only a <span>.
  return (
    <span ref={wrapper} className={styles.wrapper} {...triggers}>
      {children}
      <Suspense>{isOpen && <Tooltip {...others} target={wrapper} opened />}</Suspense>
    </span>
  );
}

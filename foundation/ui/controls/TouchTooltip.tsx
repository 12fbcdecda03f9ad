import type { TooltipProps } from '@mantine/core';
import { type ReactNode, Suspense, useEffect, useRef, useState } from 'react';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { lazyExtra } from '../lateParts/lazyPart';
import styles from './TouchTooltip.module.css';

const Tooltip = lazyExtra(() => import('./kitTooltip'));

type TouchTooltipProps = Omit<TooltipProps, 'children' | 'opened' | 'defaultOpened'> & { children: ReactNode };

/** A tooltip that follows the pointer in a browser and opens by a tap in the phone app. */
export function TouchTooltip({ children, openDelay = 0, ...others }: TouchTooltipProps) {
  const [isOpen, setIsOpen] = useState(false);
  const wrapper = useRef<HTMLSpanElement>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const isNative = isNativePlatform();

  useEffect(() => () => clearTimeout(timer.current), []);

  useEffect(() => {
    if (!isNative || !isOpen) return;
    const closeOutside = (event: Event) => {
      if (!wrapper.current?.contains(event.target as Node)) setIsOpen(false);
    };
    document.addEventListener('touchstart', closeOutside);
    document.addEventListener('mousedown', closeOutside);
    return () => {
      document.removeEventListener('touchstart', closeOutside);
      document.removeEventListener('mousedown', closeOutside);
    };
  }, [isNative, isOpen]);

  const triggers = isNative
    ? { onClick: () => setIsOpen((open) => !open) }
    : {
        onMouseEnter: () => {
          if (openDelay > 0) timer.current = setTimeout(setIsOpen, openDelay, true);
          else setIsOpen(true);
        },
        onMouseLeave: () => {
          clearTimeout(timer.current);
          setIsOpen(false);
        },
        onFocus: (event: React.FocusEvent) => setIsOpen(event.target.matches(':focus-visible')),
        onBlur: () => setIsOpen(false),
      };

  // A long table has hundreds of these: only the open one costs more than its wrapper.
  return (
    <span ref={wrapper} className={styles.wrapper} {...triggers}>
      {children}
      <Suspense>{isOpen && <Tooltip {...others} target={wrapper} opened />}</Suspense>
    </span>
  );
}

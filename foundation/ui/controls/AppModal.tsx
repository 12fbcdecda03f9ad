import { Modal } from '@mantine/core';
import {
  type ComponentProps,
  type CSSProperties,
  createContext,
  type ReactNode,
  type RefObject,
  useContext,
  useLayoutEffect,
} from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { DialogAnnouncementRegion } from '../announcements';
import { BackArrowIcon } from '../icons/BackArrowIcon';
import { useIsNarrow } from '../screen';
import { AppButton } from './AppButton';
import styles from './AppModal.module.css';
import { useIsDialogInert } from './autoOpen';
import { useDialogFocus } from './dialogFocus';
import { useDialogStack } from './openDialogs';

/** What a dialog as large as the screen leaves to the phone's bars, and to the notch of one that lies on its side. */
const INSETS = {
  '--topInset': 'env(safe-area-inset-top)',
  '--bottomInset': 'env(safe-area-inset-bottom)',
  paddingInline: 'env(safe-area-inset-left) env(safe-area-inset-right)',
};

type Length = string | number;

export type DialogSize = 'sm' | 'md' | 'lg' | 'xl' | '2xl' | '3xl' | '4xl' | '5xl' | '6xl' | 'full';

export interface AppModalProps {
  isOpen: boolean;
  onClose: () => void;
  /** Besides `onClose`, when it wasn't Escape or a press beside the dialog that closed it. */
  onCloseButton?: () => void;
  size?: DialogSize;
  title?: ReactNode;
  titleSize?: Length;
  titleAlign?: CSSProperties['textAlign'];
  body?: ReactNode;
  /** More content for the footer, after its close button. */
  footerText?: ReactNode;
  /** Drawn beside the dialog, also while it is closed. */
  children?: ReactNode;
  /** Adds a close button to the footer. */
  showCloseButton?: boolean;
  /** Hides the cross in the corner. */
  hideCloseButton?: boolean;
  hideHeader?: boolean;
  isHideFooter?: boolean;
  /** Shows the back arrow. */
  onBack?: () => void;
  isCentered?: boolean;
  isLoading?: boolean;
  maxWidth?: Length;
  backGround?: string;
  shadow?: string;
  borderRadius?: Length;
  isAdaptiveStyle?: boolean;
  /** Fills a narrow screen. */
  isSheet?: boolean;
  headerPaddingBottom?: Length;
  paddingTop?: Length;
  paddingRight?: Length;
  paddingLeft?: Length;
  paddingBottom?: Length;
  initialFocusRef?: RefObject<HTMLElement | null>;
  /** Also after a choice: for a list whose next row is the next place. Never, if false. */
  returnFocusOnClose?: boolean;
  closeOnOverlayClick?: boolean;
  onCloseComplete?: () => void;
}

/**
 * A field that saves when it is left would go with its dialog and never know. The focus stays in it, for a dialog that
 * asks before it closes.
 */
function leaveField(): void {
  const field = document.activeElement;
  if (!(field instanceof HTMLElement) || !field.matches('input, textarea')) return;
  field.blur();
  field.focus({ preventScroll: true });
}

const DismissContext = createContext(() => {});

/** For a button of a dialog's content that closes it as its cross does. */
export const useDismissDialog = () => useContext(DismissContext);

/** The base of every dialog. */
export function AppModal({
  isOpen,
  onClose,
  onCloseButton,
  size = 'md',
  title,
  titleSize,
  titleAlign,
  body,
  footerText,
  children,
  showCloseButton = false,
  hideCloseButton = false,
  hideHeader = false,
  isHideFooter = false,
  onBack,
  isCentered = true,
  isLoading = false,
  maxWidth,
  backGround,
  shadow,
  borderRadius = '12px',
  isAdaptiveStyle = false,
  isSheet = false,
  headerPaddingBottom,
  paddingTop,
  paddingRight,
  paddingLeft,
  paddingBottom,
  initialFocusRef,
  returnFocusOnClose,
  closeOnOverlayClick = true,
  onCloseComplete,
}: AppModalProps) {
  const { t } = useLanguage();
  const isNarrow = useIsNarrow();
  const { isReady, prepareFocusReturn } = useDialogFocus(isOpen, returnFocusOnClose);
  const isShown = isOpen && isReady;
  const close = () => {
    leaveField();
    prepareFocusReturn();
    onClose();
  };
  const isComing = useIsDialogInert(isShown);
  const isOnTop = useDialogStack(isShown && !isComing, close);
  const fillsScreen = size === 'full' || (isSheet && isNarrow);
  const hasFooter = !isHideFooter && (showCloseButton || Boolean(footerText));

  return (
    <>
      <Modal.Root
        opened={isShown}
        onClose={close}
        size={size}
        fullScreen={fillsScreen}
        centered={isCentered}
        returnFocus={false}
        inert={isComing}
        trapFocus={!isComing}
        closeOnClickOutside={closeOnOverlayClick}
        closeOnEscape={isOnTop}
        onExitTransitionEnd={onCloseComplete}
        classNames={styles}
        styles={{
          content: {
            maxWidth: fillsScreen ? undefined : maxWidth,
            background: backGround,
            boxShadow: shadow,
            borderRadius: fillsScreen ? 0 : borderRadius,
            ...(fillsScreen && INSETS),
          },
          title: { fontSize: titleSize, textAlign: titleAlign, paddingBottom: headerPaddingBottom },
        }}
      >
        {/* Under a dialog as large as the window it would only cost frames. */}
        {size !== 'full' && <Modal.Overlay color="#000" backgroundOpacity={0.16} blur={fillsScreen ? 0 : 10} />}
        <Modal.Content
          aria-label={hideHeader && typeof title === 'string' ? title : undefined}
          data-adaptive={isAdaptiveStyle || undefined}
          data-closing={!isOpen || undefined}
        >
          {isOpen && isOnTop && <DialogAnnouncementRegion />}
          {onBack && (
            <button type="button" className={styles.back} data-switch aria-label={t('common:back')} onClick={onBack}>
              <BackArrowIcon size="24px" />
            </button>
          )}
          {!hideCloseButton && (
            <Modal.CloseButton iconSize={18} aria-label={t('common:close')} onClick={onCloseButton} />
          )}
          {!hideHeader && <Modal.Title data-beside-back={Boolean(onBack) || undefined}>{title}</Modal.Title>}
          <div className={styles.main} style={{ paddingTop, paddingRight, paddingLeft, paddingBottom }}>
            <DismissContext value={close}>{body}</DismissContext>
          </div>
          {hasFooter && (
            <div className={styles.footer}>
              {showCloseButton && (
                <AppButton variant="outline" loading={isLoading} isDisabled={isLoading} onClick={close}>
                  {t('common:close')}
                </AppButton>
              )}
              {footerText}
            </div>
          )}
          <InitialFocus target={initialFocusRef} />
        </Modal.Content>
      </Modal.Root>
      {children}
    </>
  );
}

/**
 * A short question or message in a dialog: screen readers say it with the title. Whatever else stands in the dialog
 * would take minutes.
 */
export const DialogMessage = ({ className = '', ...others }: ComponentProps<'div'>) => (
  <Modal.Body {...others} className={`${styles.message} ${className}`} />
);

/** Marks the element that the kit's focus trap looks for. Stands last, when all references before it are set. */
function InitialFocus({ target }: { target?: RefObject<HTMLElement | null> }) {
  useLayoutEffect(() => target?.current?.setAttribute('data-autofocus', 'true'), [target]);
  return null;
}

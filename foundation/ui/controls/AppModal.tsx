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

/** The space that a full-screen dialog leaves free for a phone's system bars, and for the notch in landscape mode. */
const INSETS = {
  '--topInset': 'env(safe-area-inset-top)',
  '--bottomInset': 'env(safe-area-inset-bottom)',
  paddingInline: 'env(safe-area-inset-left) env(safe-area-inset-right)',
};

type Length = string | number;

export type DialogSize = 'xs' | 'sm' | 'md' | 'lg' | 'xl' | '2xl' | '3xl' | '4xl' | '5xl' | '6xl' | 'full';

export interface AppModalProps {
  isOpen: boolean;
  onClose: () => void;
  /** Called in addition to `onClose` when the user closes the dialog with the cross in the corner. */
  onCloseButton?: () => void;
  size?: DialogSize;
  title?: ReactNode;
  titleSize?: Length;
  titleAlign?: CSSProperties['textAlign'];
  body?: ReactNode;
  /** More content for the footer, after its close button. */
  footerText?: ReactNode;
  /** Rendered outside the dialog, even while the dialog is closed. */
  children?: ReactNode;
  /** Adds a close button to the footer. */
  showCloseButton?: boolean;
  /** Hides the cross in the corner. */
  hideCloseButton?: boolean;
  hideHeader?: boolean;
  isHideFooter?: boolean;
  /** Called when the user clicks the back arrow, which the dialog has only with this function. */
  onBack?: () => void;
  isCentered?: boolean;
  isLoading?: boolean;
  maxWidth?: Length;
  backGround?: string;
  shadow?: string;
  borderRadius?: Length;
  isAdaptiveStyle?: boolean;
  /** If true, the dialog fills narrow screens. */
  isSheet?: boolean;
  headerPaddingBottom?: Length;
  paddingTop?: Length;
  paddingRight?: Length;
  paddingLeft?: Length;
  paddingBottom?: Length;
  initialFocusRef?: RefObject<HTMLElement | null>;
  /**
   * Decides whether the focus returns to the element that opened the dialog. If true, the focus returns even after the
   * user has made a choice. Lists need this, because the user goes on with the next row there. If false, the focus
   * never returns. If missing, the rules in `dialogFocus.ts` apply.
   */
  returnFocusOnClose?: boolean;
  closeOnOverlayClick?: boolean;
  onCloseComplete?: () => void;
}

/**
 * Fires 'blur' on the focused text field, because a field that saves on 'blur' would otherwise disappear with its
 * dialog unsaved. Then the field gets the focus back, because the dialog may ask a question and stay open.
 */
function triggerFieldBlur(): void {
  const field = document.activeElement;
  if (!(field instanceof HTMLElement) || !field.matches('input, textarea')) return;
  field.blur();
  field.focus({ preventScroll: true });
}

const DismissContext = createContext(() => {});

/**
 * Returns a function that closes the dialog without a choice, for buttons in the dialog's body. Unlike the cross in the
 * corner, this function doesn't call `onCloseButton`.
 */
export const useDismissDialog = () => useContext(DismissContext);

/** The base of most dialogs. Drawers, bottom sheets and the lightbox use Mantine directly. */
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
    triggerFieldBlur();
    prepareFocusReturn();
    onClose();
  };
  const isInert = useIsDialogInert(isShown);
  const isOnTop = useDialogStack(isShown && !isInert, close);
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
        inert={isInert}
        trapFocus={!isInert}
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
        {/* A full-size dialog covers the whole page, so an overlay would only make its animation slower. */}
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
          {!hideHeader && (
            <Modal.Title data-has-equal-sides={Boolean(onBack) || titleAlign === 'center' || undefined}>
              {title}
            </Modal.Title>
          )}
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
 * Shows a short question or message in a dialog. Screen readers read it out together with the title. They don't do so
 * with the rest of the dialog, which could take minutes.
 */
export const DialogMessage = ({ className = '', ...others }: ComponentProps<'div'>) => (
  <Modal.Body {...others} className={`${styles.message} ${className}`} />
);

/**
 * Marks the element that gets the first focus, for Mantine's focus trap. This component must be the last one in the
 * dialog, so that `target` is already set.
 */
function InitialFocus({ target }: { target?: RefObject<HTMLElement | null> }) {
  useLayoutEffect(() => target?.current?.setAttribute('data-autofocus', 'true'), [target]);
  return null;
}

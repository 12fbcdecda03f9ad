import { AppButton } from '~/foundation/ui/controls/AppButton';
import type { AuthSubmitButtonProps } from '../AuthSubmitButton';
import styles from './ModalStep.module.css';

/** The main button of a step of the sign-up dialog. With `onClick`, it doesn't submit the form. */
export const ModalSubmitButton = ({ onClick, dataTestId, ...props }: AuthSubmitButtonProps) => (
  <AppButton
    type={onClick ? 'button' : 'submit'}
    onClick={onClick}
    w="100%"
    h="auto"
    mih={40}
    py={8}
    classNames={{ label: styles.buttonLabel }}
    data-test-id={dataTestId}
    {...props}
  />
);

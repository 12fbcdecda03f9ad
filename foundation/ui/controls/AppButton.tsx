import { Button, type ButtonProps, createPolymorphicComponent } from '@mantine/core';
import { useUrlVariant } from '~/foundation/shell/address/urlVariant';
import { useButtonColors } from './useButtonColors';

export interface AppButtonProps extends Omit<ButtonProps, 'bg' | 'color' | 'vars'> {
  variant?: Button.Variant;
  /** The background: any CSS colour. */
  bg?: string;
  /** The text colour: any CSS colour. */
  color?: string;
  isDisabled?: boolean;
}

function BaseAppButton({ variant, bg, color, isDisabled, ...others }: AppButtonProps) {
  const { isNewVariant } = useUrlVariant();
  const vars = useButtonColors({ variant, bg, color });
  return <Button fw={isNewVariant ? 400 : 700} disabled={isDisabled} {...others} variant={variant} vars={vars} />;
}

/** The standard button. Like Mantine's `Button`, it can render a link with `component`. */
export const AppButton = createPolymorphicComponent<'button', AppButtonProps>(BaseAppButton);

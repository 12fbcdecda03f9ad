/*
 * Renders Mantine's button with large default sizes and colors from `useButtonColors`. The
 * defaults come before the caller's props, so a passed `w` replaces the 100%, while `variant` and
 * `vars` come last.
 */
import { Button, createPolymorphicComponent } from '@mantine/core';
import type { AppButtonProps } from './AppButton';
import { useButtonColors } from './useButtonColors';

export interface PrimaryButtonProps extends AppButtonProps {
  dataTestId?: string;
}

function BasePrimaryButton({ variant, bg, color, isDisabled, dataTestId, ...others }: PrimaryButtonProps) {
  // `bg` and `color` are taken out of `others`, so they affect the button only through `vars`.
  const vars = useButtonColors({ variant, bg, color });
  return (
    <Button
      w="100%"
      h="auto"
      mih="auto"
      px={24}
      py={12}
      fz={18}
      fw={500}
      lh={1.25}
      radius={8}
      disabled={isDisabled}
      data-test-id={dataTestId}
      {...others}
      variant={variant}
      vars={vars}
    />
  );
}

/** The large button of forms and dialogs. By default, it is as wide as its container. */
export const PrimaryButton = createPolymorphicComponent<'button', PrimaryButtonProps>(BasePrimaryButton);

import { createPolymorphicComponent } from '@mantine/core';
import { PrimaryButton, type PrimaryButtonProps } from './PrimaryButton';

const compact = { w: 'fit-content', h: 48, fz: 16, fw: 400, radius: 8 } as const;

/** A `PrimaryButton` in the product's green, only as wide as its text. */
export const BrandButton = createPolymorphicComponent<'button', PrimaryButtonProps>((props: PrimaryButtonProps) => (
  <PrimaryButton {...compact} bg="var(--brand500)" color="var(--white01)" {...props} />
));

/** A grey `PrimaryButton`, only as wide as its text. */
export const NeutralButton = createPolymorphicComponent<'button', PrimaryButtonProps>((props: PrimaryButtonProps) => (
  <PrimaryButton {...compact} bg="var(--bgCardNeutral)" color="var(--textColorDefault)" {...props} />
));

/** A `PrimaryButton` without a background, only as wide as its text. */
export const GhostButton = createPolymorphicComponent<'button', PrimaryButtonProps>((props: PrimaryButtonProps) => (
  <PrimaryButton {...compact} variant="subtle" color="var(--textColorDefault)" {...props} />
));

import { createPolymorphicComponent } from '@mantine/core';
import { PrimaryButton, type PrimaryButtonProps } from './PrimaryButton';

const compact = { w: 'fit-content', h: 48, fz: 16, fw: 400, radius: 8 } as const;

/** A small `PrimaryButton` in the product's green. */
export const BrandButton = createPolymorphicComponent<'button', PrimaryButtonProps>((props: PrimaryButtonProps) => (
  <PrimaryButton {...compact} bg="var(--brand500)" color="var(--white01)" {...props} />
));

/** A small `PrimaryButton` in grey. */
export const NeutralButton = createPolymorphicComponent<'button', PrimaryButtonProps>((props: PrimaryButtonProps) => (
  <PrimaryButton {...compact} bg="var(--bgCardNeutral)" color="var(--textColorDefault)" {...props} />
));

/** A small `PrimaryButton` without a background. */
export const GhostButton = createPolymorphicComponent<'button', PrimaryButtonProps>((props: PrimaryButtonProps) => (
  <PrimaryButton {...compact} variant="subtle" color="var(--textColorDefault)" {...props} />
));

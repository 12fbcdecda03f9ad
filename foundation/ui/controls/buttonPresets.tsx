import { createPolymorphicComponent } from '@mantine/core';
import { PrimaryButton, type PrimaryButtonProps } from './PrimaryButton';

const compact = { w: 'fit-content', h: 48, fz: 16, fw: 400, radius: 8 } as const;

export const BrandButton = createPolymorphicComponent<'button', PrimaryButtonProps>((props: PrimaryButtonProps) => (
  <PrimaryButton {...compact} bg="var(--brand500)" color="var(--white01)" {...props} />
));

export const NeutralButton = createPolymorphicComponent<'button', PrimaryButtonProps>((props: PrimaryButtonProps) => (
  <PrimaryButton {...compact} bg="var(--bgCardNeutral)" color="var(--textColorDefault)" {...props} />
));

export const GhostButton = createPolymorphicComponent<'button', PrimaryButtonProps>((props: PrimaryButtonProps) => (
  <PrimaryButton {...compact} variant="subtle" color="var(--textColorDefault)" {...props} />
));

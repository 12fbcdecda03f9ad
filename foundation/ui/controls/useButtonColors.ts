import { useUrlVariant } from '~/foundation/shell/address/urlVariant';

interface ButtonLook {
  variant?: string;
  /** The background: any CSS colour. */
  bg?: string;
  /** The text colour: any CSS colour. */
  color?: string;
}

/**
 * Returns the `vars` prop that colours a Mantine button. A `variant` keeps Mantine's colours, unless others are given.
 */
export function useButtonColors({ variant, bg, color }: ButtonLook): () => { root: Record<string, string> } {
  const { isNewVariant } = useUrlVariant();
  const background = bg ?? (variant ? undefined : isNewVariant ? 'var(--amazon)' : 'var(--buttonPrimary)');
  const text = color ?? (variant ? undefined : isNewVariant ? 'var(--white01)' : 'var(--neutral-0)');

  return () => ({
    root: {
      ...(background && { '--button-bg': background }),
      ...(text && { '--button-color': text }),
      '--button-hover': 'var(--button-bg)',
      '--button-hover-color': 'var(--button-color)',
    },
  });
}

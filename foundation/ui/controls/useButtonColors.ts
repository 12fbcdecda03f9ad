import { useUrlVariant } from '~/foundation/shell/address/urlVariant';

interface ButtonLook {
  variant?: string;
  /** Background; any CSS colour. */
  bg?: string;
  /** Text; any CSS colour. */
  color?: string;
}

/** The kit's variables for a button: a variant keeps its own colours unless the caller gives others. */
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

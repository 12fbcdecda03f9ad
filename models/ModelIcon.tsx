import type { CSSProperties } from 'react';
import styles from './ModelIcon.module.css';
import { findModelIcon } from './modelDetails';
import { modelsStore } from './modelsStore';

interface ModelIconProps {
  model?: string;
  maker?: string;
  size: number;
}

/**
 * Shows the icon of a model or of its maker. Hidden from screen readers, because the name stands beside it. The style
 * sheet picks the picture for the colour mode.
 */
export function ModelIcon({ model, maker, size }: ModelIconProps) {
  const icon = modelsStore((models) => findModelIcon(models, model, maker));
  if (!icon) return null;
  const pictures = {
    '--on-light': `url(${JSON.stringify(icon.dark)})`,
    '--on-dark': `url(${JSON.stringify(icon.light)})`,
  } as CSSProperties;
  return <span aria-hidden="true" className={styles.icon} style={{ ...pictures, width: size, height: size }} />;
}

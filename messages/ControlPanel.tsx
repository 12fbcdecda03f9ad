// The row of controls above the messages.
import styles from './ControlPanel.module.css';
import type { ControlPanelSlots } from './chatViewProps';

/** Shows the controls above the messages, such as the model switcher, and the title. */
export function ControlPanel({ modelSwitcher, prompts, settings, search, tokens, title }: ControlPanelSlots) {
  const hasControls = [modelSwitcher, prompts, settings, search, tokens].some(Boolean);
  if (!hasControls && !title) return null;
  return (
    <div className={styles.panel}>
      {hasControls && (
        <div className={styles.controls}>
          {tokens}
          {modelSwitcher}
          {prompts}
          <div className={styles.end}>
            {search}
            {settings}
          </div>
        </div>
      )}
      {title && <h1 className={styles.title}>{title}</h1>}
    </div>
  );
}

// The row of controls above the messages.
import styles from './ControlPanel.module.css';
import type { ControlPanelSlots } from './chatViewProps';

/** Shows the controls above the messages, such as the model switcher, and the title. */
export function ControlPanel({ modelSwitcher, prompts, settings, gallery, tokens, title }: ControlPanelSlots) {
  const hasControls = [modelSwitcher, prompts, settings, tokens].some(Boolean);
  if (!hasControls && !title) return null;
  return (
    <div id={gallery ? 'chat-panel-media-buttons' : undefined} className={styles.panel}>
      {hasControls && (
        <div id="control-group" className={styles.controls}>
          {tokens && <div className={styles.tokens}>{tokens}</div>}
          {modelSwitcher && <div className={styles.model}>{modelSwitcher}</div>}
          {prompts}
          <div className={styles.end}>
            {gallery && (
              <div id="chat-media-model-switcher" className={styles.gallery}>
                {gallery}
              </div>
            )}
            {settings}
          </div>
        </div>
      )}
      {title && <h1 className={styles.title}>{title}</h1>}
    </div>
  );
}

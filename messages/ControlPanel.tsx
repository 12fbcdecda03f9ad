// The row of controls above the messages.
import styles from './ControlPanel.module.css';
import type { ControlPanelSlots } from './chatViewProps';

interface ControlPanelProps extends ControlPanelSlots {
  /** The button that opens the list of chats can stand in the corner before the controls. */
  isBesideHandle: boolean;
}

/** Shows the controls above the messages, such as the model switcher, and the title. */
export function ControlPanel(props: ControlPanelProps) {
  const { modelSwitcher, prompts, settings, gallery, tokens, title, isBesideHandle } = props;
  const hasControls = [modelSwitcher, prompts, settings, tokens].some(Boolean);
  if (!hasControls && !title) return null;
  return (
    <div className={styles.column}>
      <div
        id={gallery ? 'chat-panel-media-buttons' : undefined}
        className={styles.panel}
        data-beside-handle={isBesideHandle || undefined}
        data-has-first-line={Boolean(gallery || tokens) || undefined}
      >
        {hasControls && (
          <div id="control-group" className={styles.controls}>
            {tokens && <div className={styles.tokens}>{tokens}</div>}
            {prompts}
            {modelSwitcher && <div className={styles.model}>{modelSwitcher}</div>}
            {(gallery || settings) && (
              <div className={styles.end}>
                {gallery && (
                  <div id="chat-media-model-switcher" className={styles.gallery}>
                    {gallery}
                  </div>
                )}
                {settings}
              </div>
            )}
          </div>
        )}
        {title && <h1 className={styles.title}>{title}</h1>}
      </div>
    </div>
  );
}

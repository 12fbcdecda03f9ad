import styles from './MessagesSkeleton.module.css';

/** Two messages in outline, while a chat's real ones are loading. */
export const MessagesSkeleton = () => (
  <div className={styles.skeleton} aria-busy="true" data-test-id="messages_skeleton">
    <span data-is="question" />
    <span data-is="author" />
    <span data-is="answer" />
    <span data-is="line" />
    <span data-is="line" />
  </div>
);

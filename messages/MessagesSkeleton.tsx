import styles from './MessagesSkeleton.module.css';

/** Shows the outlines of two messages while the chat's messages are loading. */
export const MessagesSkeleton = () => (
  <div className={styles.skeleton} aria-busy="true" data-test-id="messages_skeleton">
    <span data-is="question" />
    <span data-is="author" />
    <span data-is="answer" />
    <span data-is="line" />
    <span data-is="line" />
  </div>
);

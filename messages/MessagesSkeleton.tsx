import styles from './MessagesSkeleton.module.css';

/** Shows the outlines of two messages while the chat's messages are loading. */
export const MessagesSkeleton = () => (
  <div className={styles.skeleton} aria-busy="true" data-test-id="messages_skeleton">
    <div>
      <span data-is="avatar" />
      <span data-is="name" />
    </div>
    <span data-is="text" />
    <span />
    <span />
    <div>
      <span data-is="avatar" />
      <span data-is="name" />
      <span data-is="name" />
    </div>
    <span data-is="text" />
    <span />
    <span />
  </div>
);

// The sign that an answer, an upload, a picture or a film isn't finished yet, in chats and in the gallery.
import type { TextKey } from '~/foundation/format/translate';
import type { HttpError } from '~/foundation/http/httpError';
import { useLanguage } from '~/foundation/shell/language';
import { AnimatedDots } from '~/foundation/ui/AnimatedDots';
import { useAnnouncement } from '~/foundation/ui/announcements';
import { ImageIcon } from '~/foundation/ui/icons/ImageIcon';
import { LineIcon } from '~/foundation/ui/icons/LineIcon';
import styles from './ChatLoader.module.css';
import { ChatPlaceholder } from './ChatPlaceholder';
import { useGenerationProgress } from './progress/generationProgress';
import { ProgressCircle } from './progress/ProgressCircle';
import type { AwaitedMedia } from './types';

interface ChatLoaderProps {
  isLoading?: boolean;
  error?: HttpError | null;
  /** The chat waits until the user presses a button below the last message, so the model isn't thinking. */
  isAwaitingChoice?: boolean;
  isFileUploading?: boolean;
  media?: AwaitedMedia;
}

/** Shows that an answer, an upload, a picture or a film isn't finished yet. */
export function ChatLoader({ isLoading, error, isAwaitingChoice, isFileUploading, media }: ChatLoaderProps) {
  if (isFileUploading) return <WaitingRow of="chat:file_uploading" />;
  if (media?.kind === 'image') return <ProgressRing {...media} />;
  if (isLoading && !error && !isAwaitingChoice) return <WaitingRow of="chat:thinks" />;
  return media ? <ProgressRing {...media} /> : null;
}

function WaitingRow({ of }: { of: TextKey }) {
  const { t } = useLanguage();
  useAnnouncement(t(of));
  return (
    <div data-test-id="chat_loader">
      <ChatPlaceholder>
        {t(of)}
        <AnimatedDots />
      </ChatPlaceholder>
    </div>
  );
}

function ProgressRing({ kind, id = '', progressConfig, createdAt }: AwaitedMedia) {
  const { t } = useLanguage();
  const { progress } = useGenerationProgress({
    key: `${kind}-${id}`,
    config: progressConfig,
    videoCreatedAt: createdAt,
  });
  return (
    <div
      className={styles.ringPlace}
      role="progressbar"
      aria-label={t(`common:${kind}_generation`)}
      aria-valuenow={progress}
      data-test-id="chat_loader"
    >
      <ProgressCircle progress={progress} size={52} stroke={5} />
      {kind === 'image' ? <ImageIcon size="24px" color="var(--brand500)" /> : <FilmSlateIcon />}
    </div>
  );
}

const FilmSlateIcon = () => (
  <LineIcon viewBox="0 0 24 24" stroke={1.5} size="24px" color="var(--brand500)">
    <path d="M4 10.5h16V18a1.5 1.5 0 0 1-1.5 1.5h-13A1.5 1.5 0 0 1 4 18v-7.5ZM4 10.5 3.3 7.3 18.8 4l.7 3.2L4 10.5ZM8.2 6.3l2.2 2.8M13.3 5.2l2.2 2.8" />
  </LineIcon>
);

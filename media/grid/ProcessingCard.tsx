import { useGenerationProgress } from '~/messages/progress/generationProgress';
import { ProgressCircle } from '~/messages/progress/ProgressCircle';
import type { ProcessingItem } from '../types';
import styles from './ProcessingCard.module.css';

/**
 * Shows a picture in progress. The progress is stored outside of the card, so the card can be mounted again at any
 * time.
 */
export function ProcessingCard({ item: { id, modelName, progressConfig } }: { item: ProcessingItem }) {
  const { progress } = useGenerationProgress({ key: id, config: progressConfig });
  return (
    <div className={styles.card} data-test-id="processing_card">
      <div role="progressbar" aria-valuenow={progress} aria-label={modelName}>
        <ProgressCircle progress={progress} size={32} stroke={4} />
      </div>
      <span className={styles.name}>{modelName}</span>
    </div>
  );
}

import { PROGRESS_MAX } from './generationProgress';
import styles from './ProgressCircle.module.css';

interface ProgressCircleProps {
  /** From 0 to 100. */
  progress: number;
  /** `size` is the width of the circle, and `stroke` is the width of its line, both in pixels. */
  size: number;
  stroke: number;
}

/** A ring that fills as the progress grows. */
export function ProgressCircle({ progress, size, stroke }: ProgressCircleProps) {
  const circle = { cx: size / 2, cy: size / 2, r: (size - stroke) / 2, strokeWidth: stroke, pathLength: PROGRESS_MAX };
  return (
    <svg className={styles.circle} width={size} height={size} aria-hidden="true">
      <circle {...circle} />
      {/* An empty stroke with round ends would still show a dot. */}
      {progress > 0 && <circle {...circle} strokeDasharray={`${progress} ${PROGRESS_MAX}`} />}
    </svg>
  );
}

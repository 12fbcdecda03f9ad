import styles from './RunningFigure.module.css';

/** Draws a running person. RunningFigure.module.css animates the joints of the arms and legs. */
export function RunningFigure() {
  return (
    <svg className={styles.figure} viewBox="0 0 280 200" aria-hidden="true">
      <ellipse className={styles.shadow} cx="140" cy="186" rx="34" ry="4" />
      <g className={styles.body}>
        <Limb kind="arm" side="far" x={146} y={74} />
        <Limb kind="leg" side="far" x={136} y={114} />
        <path className={styles.torso} d="M146 74 136 114" />
        <circle className={styles.head} cx="154" cy="48" r="14" />
        <Limb kind="leg" side="near" x={136} y={114} />
        <Limb kind="arm" side="near" x={146} y={74} />
      </g>
    </svg>
  );
}

const UPPER_LENGTH = { arm: 22, leg: 32 };
const LOWER_LENGTH = { arm: 20, leg: 32 };

interface LimbProps {
  kind: 'arm' | 'leg';
  side: 'near' | 'far';
  /** `x` and `y` are the point where the arm or leg joins the body. */
  x: number;
  y: number;
}

function Limb({ kind, side, x, y }: LimbProps) {
  return (
    <g transform={`translate(${x} ${y})`} className={styles[kind]} data-side={side}>
      <g className={styles.upper}>
        <path d={`M0 0V${UPPER_LENGTH[kind]}`} />
        <g transform={`translate(0 ${UPPER_LENGTH[kind]})`}>
          <path className={styles.lower} d={`M0 0V${LOWER_LENGTH[kind]}`} />
        </g>
      </g>
    </g>
  );
}

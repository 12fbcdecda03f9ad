import { type CSSProperties, useEffect, useEffectEvent, useRef, useState } from 'react';
import type { UserSettings } from '~/foundation/api/types';
import { ModelIcon } from '~/models/ModelIcon';
import styles from './TemperatureSettings.module.css';
import { defaults, saveSettingAndToast, useSetting } from './userSettings';

const STEP = 0.05;

export interface TemperatureSliderProps {
  title: string;
  maker: string;
  name: Extract<keyof UserSettings, `${string}Temperature`>;
  /** The highest value. The lowest is always 0. */
  maximum: number;
  /** The value of an additional mark in the middle of the scale. */
  tick?: number;
}

/** Lets the user set how creative the answers of one maker's text models are. */
export function TemperatureSlider({ title, maker, name, maximum, tick }: TemperatureSliderProps) {
  const saved = useSetting(name);
  const normal = defaults[name];
  /** The value while the user is moving the thumb. */
  const [held, setHeld] = useState<number>();
  const slider = useRef<HTMLInputElement>(null);
  const value = held ?? saved;

  const release = () => {
    if (held === undefined) return;
    setHeld(undefined);
    saveSettingAndToast(name, held);
  };
  const onRelease = useEffectEvent(release);

  // React's onChange fires with every step of the thumb. The browser's own event fires when the user releases the
  // thumb, with the keyboard, too, but not if the thumb is back where it was.
  useEffect(() => {
    const element = slider.current;
    const listen = () => onRelease();
    element?.addEventListener('change', listen);
    return () => element?.removeEventListener('change', listen);
  }, []);

  const placeOf = (mark: number) => ({ '--at': mark / maximum }) as CSSProperties;
  const isNormal = Math.abs(value - normal) <= 0.01;

  return (
    <label className={styles.temperature}>
      <span className={styles.maker}>
        <ModelIcon maker={maker} size={18} />
        {title}
      </span>
      <span className={styles.track} style={placeOf(value)}>
        {held !== undefined && <output className={styles.bubble}>{value.toFixed(2)}</output>}
        <input
          ref={slider}
          type="range"
          min={0}
          max={maximum}
          step={STEP}
          value={value}
          onChange={({ currentTarget }) => setHeld(currentTarget.valueAsNumber)}
          onPointerUp={release}
          // The finger scrolls the page, and only happened to begin on the slider.
          onPointerCancel={() => setHeld(undefined)}
        />
      </span>
      <span aria-hidden="true" className={styles.marks}>
        <span>0</span>
        {tick !== undefined && <i className={styles.tick} style={placeOf(tick)} />}
        {!isNormal && <i className={styles.normal} style={placeOf(normal)} />}
        {isNormal && tick === undefined && <i className={styles.tick} style={placeOf(normal)} />}
        <span>{maximum}</span>
      </span>
    </label>
  );
}

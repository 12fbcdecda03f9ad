import styles from './TimeZoneSelect.module.css';

interface TimeZoneSelectProps {
  id: string;
  selectedTimezone: string;
  setSelectedTimezone: (timezone: string) => void;
}

/** The browser's own choice, which phones show in their way. A stored zone may have a name of its own. */
export function TimeZoneSelect({ id, selectedTimezone, setSelectedTimezone }: TimeZoneSelectProps) {
  const zones = [...new Set([selectedTimezone, ...Intl.supportedValuesOf('timeZone')])].sort();
  return (
    <select
      id={id}
      className={styles.select}
      data-test-id="assistant_timezone"
      value={selectedTimezone}
      onChange={({ target }) => setSelectedTimezone(target.value)}
    >
      {zones.map((zone) => (
        <option key={zone} value={zone}>
          {zone.replaceAll('_', ' ')}
        </option>
      ))}
    </select>
  );
}

import styles from './TimeZoneSelect.module.css';

interface TimeZoneSelectProps {
  id: string;
  selectedTimezone: string;
  setSelectedTimezone: (timezone: string) => void;
}

/**
 * Lets the user choose a time zone. This is a plain select element, because phones show it in their own way. The
 * selected time zone is added to the list, because the browser may know that zone under another name.
 */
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

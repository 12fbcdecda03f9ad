// What else can be done with photos. Stands in a menu or in a sheet.
import { useLanguage } from '~/foundation/shell/language';
import styles from './GenerationModeList.module.css';
import { configOf, type GenerationMode, isComingSoon, modeGroups } from './generationModes';
import { modeIcons } from './modeIcons';

interface GenerationModeListProps {
  onModeSelect: (mode: GenerationMode) => void;
}

export function GenerationModeList({ onModeSelect }: GenerationModeListProps) {
  const { t, currentLang } = useLanguage();
  // The counted text speaks of several. Only German writes its nouns with a capital.
  const photo = currentLang === 'de' ? t('image:photo') : t('image:photo').toLocaleLowerCase(currentLang);
  return modeGroups.map((group) => (
    <fieldset key={group[0]} className={styles.group}>
      {group.map((mode) => {
        const Icon = modeIcons[mode];
        const { label, minFiles } = configOf(mode);
        const isSoon = isComingSoon(mode);
        return (
          <button
            key={mode}
            type="button"
            role="menuitem"
            className={styles.mode}
            disabled={isSoon}
            onClick={() => onModeSelect(mode)}
          >
            <Icon size="20px" color="currentColor" />
            <span className={styles.text}>
              {t(label)}
              <small>{minFiles === 1 ? `1 ${photo}` : t('image:photos_count', { count: minFiles })}</small>
            </span>
            {isSoon && <span className={styles.soon}>{t('common:coming_soon')}</span>}
          </button>
        );
      })}
    </fieldset>
  ));
}

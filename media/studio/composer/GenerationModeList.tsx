// The list of the modes of the studio's composer. It appears in a menu or in a bottom sheet.
import { type Translate, useLanguage } from '~/foundation/shell/language';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import styles from './GenerationModeList.module.css';
import { type GenerationMode, isComingSoon, modeConfigs, modeGroups } from './generationModes';
import { modeIcons } from './modeIcons';

/**
 * Returns a text such as "2 photos". The translated text always has a plural, also for one photo ("1 photos"). In that
 * case, its ending is cut off.
 */
function countPhotos(count: number, t: Translate): string {
  const text = t('image:photos_count', { count });
  const single = `1 ${t('image:photo')}`;
  return text.toLowerCase().startsWith(single.toLowerCase()) ? text.slice(0, single.length) : text;
}

interface GenerationModeListProps {
  onModeSelect: (mode: GenerationMode) => void;
}

/** Lets the user choose what happens with a photo, such as "animate" or "try on clothes". */
export function GenerationModeList({ onModeSelect }: GenerationModeListProps) {
  const { t } = useLanguage();
  return modeGroups.map((group) => (
    <fieldset key={group[0]} className={styles.group}>
      {group.map((mode) => {
        const Icon = modeIcons[mode];
        const { label, minFiles } = modeConfigs[mode];
        const isSoon = isComingSoon(mode);
        const item = (
          <button
            key={mode}
            type="button"
            role="menuitem"
            className={styles.mode}
            // Not `disabled`, because a tap or the focus must open the tooltip.
            aria-disabled={isSoon || undefined}
            data-stays-open={isSoon || undefined}
            onClick={isSoon ? undefined : () => onModeSelect(mode)}
          >
            <Icon size="20px" color="currentColor" />
            <span className={styles.text}>
              {t(label)}
              <small>{countPhotos(minFiles, t)}</small>
            </span>
          </button>
        );
        if (!isSoon) return item;
        return (
          <TouchTooltip key={mode} label={t('common:coming_soon')} position="top" withArrow>
            {item}
          </TouchTooltip>
        );
      })}
    </fieldset>
  ));
}

/*
 * Shows two fixed lists for the first cancellation step: the paid features that go away, each with
 * an icon and a description, and the things that stay. The only input is `end`, a finished text
 * that is inserted into the first line of the second list.
 */
import { VideoIcon } from '~/account/profileIcons';
import { useLanguage } from '~/foundation/shell/language';
import { ChatBotIcon } from '~/foundation/ui/icons/ChatBotIcon';
import { ImageIcon } from '~/foundation/ui/icons/ImageIcon';
import { SparklesIcon } from '~/foundation/ui/icons/SparklesIcon';
import { Markup } from '~/foundation/ui/Markup';
import styles from './LostFeatures.module.css';

/**
 * Each key needs a second translation with the suffix `_description`: `common:image_generation`
 * also reads `common:image_generation_description`. `as const` keeps the exact keys in the type of
 * the combined string.
 */
const FEATURES = [
  { text: 'common:advanced_models', Icon: SparklesIcon },
  { text: 'common:image_generation', Icon: ImageIcon },
  { text: 'common:video_generation', Icon: VideoIcon },
  { text: 'common:ai_assistant', Icon: ChatBotIcon },
] as const;

/** Lists what the user loses when the plan ends, and what they keep. */
export function LostFeatures({ end }: { end: string }) {
  const { t } = useLanguage();
  return (
    <div className={styles.features}>
      <dl>
        {FEATURES.map(({ text, Icon }) => (
          <div key={text}>
            <dt>
              <Icon size="24px" />
              {t(text)}
            </dt>
            <dd>{t(`${text}_description`)}</dd>
          </div>
        ))}
      </dl>
      <ul>
        <li>
          <Markup of="common:subscription_until" values={{ date: end }} />
        </li>
        <li>{t('common:chat_history_available')}</li>
        <li>{t('common:media_remain_in_gallery')}</li>
        <li>{t('common:return_to_paid_features_anytime')}</li>
      </ul>
    </div>
  );
}

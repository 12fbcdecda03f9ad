/*
 * Lists the user's answers as the last step of the dialog. It reads them from the settings instead
 * of getting them from the earlier steps, so answers from before this run appear too. Answers that
 * are empty or blank are left out, and a text below the list links to the settings.
 */
import { textKeyFromService } from '~/foundation/format/translate';
import { useLanguage } from '~/foundation/shell/language';
import { PrimaryButton } from '~/foundation/ui/controls/PrimaryButton';
import { Markup } from '~/foundation/ui/Markup';
import { useSetting } from '~/settings/userSettings';
import styles from './OnboardingModal.module.css';

const SETTINGS_ADDRESS = '/profile?tab=settings&open=onboarding';

/** Shows what the user has answered in the steps before: their own texts, and the names of the chosen options. */
export function OnboardingSummaryStep({ onClick }: { onClick: () => void }) {
  const { t } = useLanguage();
  // An unanswered question has an empty key, which must stay empty. A translated text would pass
  // the filter below and appear as an answer.
  const nameOf = (key: string) => (key ? t(textKeyFromService(`common:${key}`)).toLowerCase() : '');
  // The hooks run while this array is built, in the same order in each render. Therefore empty
  // answers are removed afterwards, and no `useSetting` call may become conditional.
  const answers = [
    ['📌', 'common:goals', useSetting('onboardingGoals').map(nameOf).join(', ')],
    ['🎨', 'common:style', nameOf(useSetting('onboardingStyle'))],
    ['📏', 'common:answers', nameOf(useSetting('onboardingResponseLength'))],
    ['👤', 'common:about', useSetting('onboardingAboutUser')],
    ['📝', 'common:instructions', useSetting('onboardingCustomInstructions')],
  ] as const;

  return (
    <div className={styles.summary}>
      <h2>✅ {t('common:setup_complete_title')}</h2>
      <ul className={styles.answers}>
        {answers
          .filter(([, , answer]) => answer.trim())
          .map(([sign, name, answer]) => (
            <li key={name}>
              {sign} {t(name)}: {answer}
            </li>
          ))}
      </ul>
      <small>
        <Markup of="common:setup_complete_description" values={{ url: SETTINGS_ADDRESS, color: 'var(--brand500)' }} />
      </small>
      <PrimaryButton onClick={onClick}>{t('common:start_conversation')} 🚀</PrimaryButton>
    </div>
  );
}

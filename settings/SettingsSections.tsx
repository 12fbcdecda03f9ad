// The user's settings, in sections that open and close. Each control saves its own value.
import { type ReactNode, useEffect, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { refetchUser, useRefetchUserOnReturn, userStore } from '~/foundation/shell/user';
import { AccordionToggleButton } from '~/foundation/ui/controls/AccordionToggleButton';
import { DefaultModelRow } from '~/models/DefaultModelRow';
import { AppVersion } from './AppVersion';
import { GeneralSettings } from './GeneralSettings';
import { ImageSettings } from './ImageSettings';
import { OnboardingSettings } from './OnboardingSettings';
import styles from './SettingsSections.module.css';
import { TemperatureSettings } from './TemperatureSettings';
import { VideoSettingsSection } from './VideoSettingsSection';

const SETTINGS_OPEN_PARAM = 'open';
const SETTINGS_SECTION_VIDEO = 'video';
const SETTINGS_SECTION_IMAGE = 'image';
const SETTINGS_SECTION_ONBOARDING = 'onboarding';

type SectionName = 'general' | 'onboarding' | 'language' | 'video' | 'image';

/** Returns the sections that are open at first. The page's address can name one of them. */
function initiallyOpenSections(): SectionName[] {
  const asked = new URLSearchParams(window.location.search).get(SETTINGS_OPEN_PARAM);
  if (asked === SETTINGS_SECTION_ONBOARDING) return ['onboarding'];
  if (asked === SETTINGS_SECTION_VIDEO) return ['general', 'video'];
  if (asked === SETTINGS_SECTION_IMAGE) return ['general', 'image'];
  return ['general'];
}

/** The questionnaire is an A/B test, so only half of the users see it. */
const hasQuestionnaire = (userId: number | undefined) => userId !== undefined && userId % 2 === 1;

export function SettingsSections({ hasMedia = true }: { hasMedia?: boolean }) {
  const { t } = useLanguage();
  const userId = userStore(({ user }) => user?.id);
  const [open, setOpen] = useState(initiallyOpenSections);
  // Another device may have changed the settings since the page was loaded. Somebody who adds words to an old text would
  // delete the newer one.
  useEffect(() => void refetchUser(), []);
  useRefetchUserOnReturn();

  const toggle = (name: SectionName) =>
    setOpen((current) => (current.includes(name) ? current.filter((other) => other !== name) : [...current, name]));
  const section = (name: SectionName, title: string, body: ReactNode) => (
    <Section
      title={title}
      isOpen={open.includes(name)}
      // Rendered before it opens, so that the questions are loaded by then.
      isPrepared={name === 'onboarding'}
      onToggle={() => toggle(name)}
    >
      {body}
    </Section>
  );

  return (
    <div className={styles.sections}>
      {section('general', t('common:general_settings'), <GeneralSettings />)}
      {hasQuestionnaire(userId) && section('onboarding', t('common:initial_setup'), <OnboardingSettings />)}
      {section('language', t('common:language_model_settings'), <TemperatureSettings />)}
      {hasMedia &&
        section(
          'video',
          t('common:generation_settings', { contentType: t('common:content_type_video') }),
          <>
            <DefaultModelRow kind="video" />
            <VideoSettingsSection />
          </>,
        )}
      {hasMedia &&
        section(
          'image',
          t('common:generation_settings', { contentType: t('common:content_type_images') }),
          <>
            <DefaultModelRow kind="image" />
            <ImageSettings />
          </>,
        )}
      <AppVersion />
    </div>
  );
}

interface SectionProps {
  title: string;
  isOpen: boolean;
  /** If true, the content is rendered although the section hasn't been open yet. */
  isPrepared: boolean;
  onToggle: () => void;
  children: ReactNode;
}

function Section({ title, isOpen, isPrepared, onToggle, children }: SectionProps) {
  const [wasOpened, setWasOpened] = useState(isOpen);
  if (isOpen && !wasOpened) setWasOpened(true);

  return (
    <section className={styles.section} data-open={isOpen || undefined}>
      <h2>
        <AccordionToggleButton isOpen={isOpen} onClick={onToggle}>
          {title}
        </AccordionToggleButton>
      </h2>
      <div className={styles.fold} inert={!isOpen}>
        <div>{(wasOpened || isPrepared) && <div className={styles.body}>{children}</div>}</div>
      </div>
    </section>
  );
}

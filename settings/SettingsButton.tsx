import { useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { SettingsGearIcon } from '~/foundation/ui/icons/SettingsGearIcon';
import styles from './SettingsButton.module.css';
import { SettingsPanel } from './SettingsPanel';

/** Stands above a conversation and opens what concerns conversations. */
export function SettingsButton() {
  const { t } = useLanguage();
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <button
        type="button"
        className={styles.button}
        aria-label={t('common:settings')}
        title={t('common:settings')}
        aria-haspopup="dialog"
        data-test-id="modal_settings_chat"
        onClick={() => setIsOpen(true)}
      >
        <SettingsGearIcon size={20} color="currentColor" />
      </button>
      <SettingsPanel isOpen={isOpen} onClose={() => setIsOpen(false)} />
    </>
  );
}

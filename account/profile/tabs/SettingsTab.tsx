import { useModelLists } from '~/models/useModelLists';
import { SettingsSections } from '~/settings/SettingsSections';

export function SettingsTab() {
  useModelLists();
  return <SettingsSections />;
}

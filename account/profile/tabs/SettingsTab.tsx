import { useModelLists } from '~/models/useModelLists';
import { SettingsSections } from '~/settings/SettingsSections';

export default function SettingsTab() {
  useModelLists();
  return <SettingsSections />;
}

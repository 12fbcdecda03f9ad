/*
 * Runs the hook that loads the model lists and shows the settings sections.
 */
import { useLoadModelLists } from '~/models/useLoadModelLists';
import { SettingsSections } from '~/settings/SettingsSections';

export default function SettingsTab() {
  useLoadModelLists();
  return <SettingsSections />;
}

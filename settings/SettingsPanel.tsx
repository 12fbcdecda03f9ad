import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';

/** The settings dialog. Its code loads later than the page. */
export const SettingsPanel = lazyDialog(() => import('./SettingsDialog'));

import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';

export const SettingsPanel = lazyDialog(() => import('./SettingsDialog'));

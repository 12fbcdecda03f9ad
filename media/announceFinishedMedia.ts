import { translate } from '~/foundation/shell/language';
import { announce } from '~/foundation/ui/announcements';
import type { MediaType } from './types';

/** For a picture or a film that has come where the user sees it. */
export const announceFinishedMedia = (kind: MediaType): void =>
  announce(`${translate(`common:${kind}_generation`)}: ${translate('common:done')}`);

import { translate } from '~/foundation/shell/language';
import { announce } from '~/foundation/ui/announcements';
import type { MediaType } from './types';

/** Announces a picture or film that has just appeared on the screen. */
export const announceFinishedMedia = (kind: MediaType): void =>
  announce(`${translate(`common:${kind}_generation`)}: ${translate('common:done')}`);

import { translate } from '~/foundation/shell/language';
import { announce } from '~/foundation/ui/announcements';
import type { MediaType } from './types';

/** Announces to screen readers that a picture or film is finished. */
export const announceFinishedMedia = (kind: MediaType): void =>
  announce(`${translate(`common:${kind}_generation`)}: ${translate('common:done')}`);

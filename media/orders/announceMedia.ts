// Tells users of screen readers what becomes of the pictures and films that they order.
import { translate } from '~/foundation/shell/language';
import { announce } from '~/foundation/ui/announcements';
import type { MediaType } from '../types';

/** Announces that a picture or film has been ordered. Without this, the user may order it again. */
export const announceOrderedMedia = (kind: MediaType): void => announce(translate(`common:${kind}_generation`));

/** Announces that a picture or film is finished. */
export const announceFinishedMedia = (kind: MediaType): void =>
  announce(`${translate(`common:${kind}_generation`)}: ${translate('common:done')}`);

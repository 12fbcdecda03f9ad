// Pictures that a link of another site names. The service also changes things when it is only asked for something, so
// nothing is asked for in the user's name here, neither at the address itself nor where that may lead.
import { keepFile } from '~/attachments/keptFiles';
import { appConfig } from '~/foundation/config/appConfig';
import { assertIsPicture } from '~/foundation/http/fetchFile';
import { translate } from '~/foundation/shell/language';
import { withSafePictureType } from '~/foundation/ui/pictures/safePicture';
import { toasts } from '~/foundation/ui/toasts/toasts';

const isFromService = ({ url, redirected }: Response): boolean =>
  !redirected && new URL(url).origin === new URL(appConfig.SITE_URL).origin;

/**
 * Where the picture can be drawn from now on. What the service shows to everybody stays where it lies; anything else is
 * taken into the page, since its host may answer differently the next time.
 */
export async function importForeignPicture(address: string | undefined): Promise<string | undefined> {
  if (!address) return undefined;
  try {
    const response = await fetch(address, { credentials: 'omit' });
    const sent = await response.blob();
    const picture = isFromService(response) ? sent : withSafePictureType(sent, 'image.png');
    await assertIsPicture(picture);
    return picture instanceof File ? keepFile(picture).url : address;
  } catch {
    toasts.errorToast(translate('common:error_upload_files'));
    return undefined;
  }
}

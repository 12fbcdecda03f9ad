// Loads a picture whose address was in a link from another site to the chat page. The request contains no cookies, not
// even after a redirect, because some of the service's GET requests change data.
import { keepFile } from '~/attachments/keptFiles';
import { appConfig } from '~/foundation/config/appConfig';
import { assertIsPicture } from '~/foundation/http/fetchFile';
import { translate } from '~/foundation/shell/language';
import { withSafePictureType } from '~/foundation/ui/pictures/safePicture';
import { toasts } from '~/foundation/ui/toasts/toasts';

const isFromService = ({ url, redirected }: Response): boolean =>
  !redirected && new URL(url).origin === new URL(appConfig.SITE_URL).origin;

/**
 * Returns the address at which the page can show the picture from now on. A public picture of the service keeps its
 * address. Any other picture is stored in the browser, because its host may respond differently the next time.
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

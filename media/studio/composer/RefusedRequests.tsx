// Shows requests for pictures that are late or have failed. Usually, the text and photos of a failed request return to
// the composer. The request is shown here only if the user has already begun another one there. It then keeps its text
// and photos until the user repeats or dismisses it.
import { useEffect, useState } from 'react';
import { findPhotos, type Photo } from '~/attachments/keptFiles';
import { useLanguage } from '~/foundation/shell/language';
import { useAnnouncement } from '~/foundation/ui/announcements';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CloseIcon } from '~/foundation/ui/icons/CloseIcon';
import { Spinner } from '~/messages/Spinner';
import { dismissOrders } from '../pictureOrders';
import { missingPartOf, type PictureOrder, type PictureRequest, pictureRequests } from '../pictureRequests';
import { repeatRequestIfPossible } from './makePictures';
import styles from './RefusedRequests.module.css';

const isLate = (order: PictureOrder): boolean => order.isLate === true;

const isWaiting = ({ isWaiting, isElsewhere, orders }: PictureRequest): boolean =>
  isWaiting === true || (!isElsewhere && orders.some(isLate));

/** Shows requests for pictures that have failed or are late. The user can repeat or dismiss them. */
export function RefusedRequests() {
  const { orders: requests } = pictureRequests.store();
  const waiting = requests.filter(isWaiting).map(missingPartOf);
  if (waiting.length === 0) return null;
  return (
    <ul className={styles.requests} data-test-id="refused_requests">
      {waiting.map((request) => (
        <RefusedRequest key={request.id} request={request} />
      ))}
    </ul>
  );
}

function RefusedRequest({ request }: { request: PictureRequest }) {
  const { t } = useLanguage();
  const { orders, draft } = request;
  const photos = usePhotos(draft?.photoIds);
  const text = draft?.text || orders[0]?.title;
  const refused = orders.filter((order) => !isLate(order));
  const reasons = [...new Set(refused.map(({ reason = t('common:unknown_error_repeat') }) => reason))];
  return (
    <li className={styles.request}>
      {photos.map(({ id, url, name }) => (
        <img key={id} src={url} alt={name} />
      ))}
      <div>
        <p>
          {text}
          {orders.length > 1 && <small> × {orders.length}</small>}
        </p>
        {reasons.map((reason) => (
          <small key={reason}>{reason}</small>
        ))}
        {orders.some(isLate) && <Late />}
      </div>
      <AppButton size="xs" data-once onClick={() => repeatRequestIfPossible(request)}>
        {t('common:repeat')}
      </AppButton>
      <IconButton size={32} data-once label={`${t('common:delete')}: ${text}`} onClick={() => dismissOrders(request)}>
        <CloseIcon size="16px" color="currentColor" />
      </IconButton>
    </li>
  );
}

/** Says that the gallery will have the picture, however late it is finished. */
function Late() {
  const { t } = useLanguage();
  const text = t('common:media_remain_in_gallery');
  useAnnouncement(text);
  return (
    <small className={styles.late}>
      <Spinner />
      {text}
    </small>
  );
}

function usePhotos(ids: readonly string[] = []): readonly Photo[] {
  const [photos, setPhotos] = useState<readonly Photo[]>([]);
  const key = ids.join();
  useEffect(() => {
    void findPhotos(key ? key.split(',') : []).then((found = []) => setPhotos(found));
  }, [key]);
  return photos;
}

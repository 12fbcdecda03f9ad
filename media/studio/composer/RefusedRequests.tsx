// Requests that came to nothing while the user had begun the next one: each stays whole until it is repeated or let go.
import { useEffect, useState } from 'react';
import { findPhotos, type Photo } from '~/chat/attachments/keptFiles';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CloseIcon } from '~/foundation/ui/icons/CloseIcon';
import { type PictureRequest, pictureRequests } from '../pictureRequests';
import { makeAgain } from './makePictures';
import styles from './RefusedRequests.module.css';

export function RefusedRequests() {
  const { orders: requests } = pictureRequests.store();
  const waiting = requests.filter(({ isWaiting }) => isWaiting);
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
  return (
    <li className={styles.request}>
      {photos.map(({ id, url, name }) => (
        <img key={id} src={url} alt={name} />
      ))}
      <p>
        {text}
        {orders.length > 1 && <small> × {orders.length}</small>}
      </p>
      <AppButton size="xs" onClick={() => makeAgain(request)}>
        {t('common:repeat')}
      </AppButton>
      <IconButton size={32} label={`${t('common:delete')}: ${text}`} onClick={() => pictureRequests.forget(request.id)}>
        <CloseIcon size="16px" color="currentColor" />
      </IconButton>
    </li>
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

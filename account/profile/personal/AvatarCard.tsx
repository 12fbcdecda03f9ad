/*
 * Shows the user's picture with buttons to replace or remove it, and the name editor below. The
 * picture button clicks a hidden file input, whose change event passes the file through
 * `takeChosenFiles` to `upload`. While `useAvatar` reports a change in progress, a loader takes
 * the place of the picture and both of its buttons, so no second change can be started from here.
 */
import { Loader } from '@mantine/core';
import { type ChangeEvent, useRef } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { takeChosenFiles } from '~/foundation/ui/chosenFiles';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CloseIcon } from '~/foundation/ui/icons/CloseIcon';
import { UserAvatar } from '~/frame/header/UserAvatar';
import { CameraIcon } from '../../profileIcons';
import styles from './AvatarCard.module.css';
import { DisplayName } from './DisplayName';
import { useAvatar } from './useAvatar';

/** Shows the user's picture and name, and lets the user change them. */
export function AvatarCard() {
  const { t } = useLanguage();
  const { user, displayedUsername = '' } = useUserContext();
  const { isChanging, upload, remove } = useAvatar();
  // The hidden input stays mounted while the loader is shown, so this ref doesn't depend on
  // `isChanging`.
  const picker = useRef<HTMLInputElement>(null);

  const takeFile = async ({ currentTarget }: ChangeEvent<HTMLInputElement>) => {
    // Read before the input is handed to `takeChosenFiles`, so the result doesn't depend on the
    // state in which that function leaves the input. It separates two cases that both end without
    // a `file`: an empty choice and an unusable file.
    const isChosen = Boolean(currentTarget.files?.length);
    const [file] = await takeChosenFiles(currentTarget);
    // If no file was chosen, `upload` shows an error. If the chosen file can't be used, `takeChosenFiles` has already
    // shown one.
    if (file || !isChosen) upload(file);
  };

  return (
    <section className={styles.card}>
      <div className={styles.picture}>
        {isChanging ? (
          <Loader size="xl" />
        ) : (
          <>
            <UserAvatar className={styles.avatar} name={displayedUsername} picture={user?.avatar} />
            <button
              type="button"
              className={styles.choose}
              aria-label={t('image:choose_photo')}
              onClick={() => picker.current?.click()}
            >
              <CameraIcon size="32px" color="currentColor" />
            </button>
            {user?.avatar && (
              <IconButton
                size={24}
                className={styles.remove}
                label={t('common:delete')}
                onClick={() => remove(user.id)}
              >
                <CloseIcon size="16px" />
              </IconButton>
            )}
          </>
        )}
      </div>
      <input ref={picker} type="file" hidden onChange={takeFile} data-test-id="profile_avatar_file" />
      <DisplayName />
    </section>
  );
}

/*
 * Lists the linked Telegram and VK accounts from the user's record and offers to unlink them. Each
 * unlink button first notes its service and then opens the one `UnlinkDialog` that both services
 * share. The Telegram part is also shown without a linked account, then with a button for linking
 * unless the app is international. The VK part appears only if an account is linked.
 */
import { useState } from 'react';
import { appConfig } from '~/foundation/config/appConfig';
import { useUrlVariant } from '~/foundation/shell/address/urlVariant';
import { openDialog } from '~/foundation/shell/dialogs';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { RowButton } from '~/foundation/ui/controls/RowButton';
import { PaperPlaneIcon } from '~/foundation/ui/icons/PaperPlaneIcon';
import { VkLogoIcon } from '~/foundation/ui/icons/VkLogoIcon';
import { PersonOutlineIcon } from '../../profileIcons';
import { useTabDialog } from '../../useTabDialog';
import styles from './AccountCard.module.css';
import { type LinkedService, UnlinkDialog } from './UnlinkDialog';

/** Shows which Telegram and VK accounts are linked, and lets the user unlink them. */
export function LinkedAccounts() {
  const { t } = useLanguage();
  const { user } = useUserContext();
  const { isNewVariant } = useUrlVariant();
  // The dialog isn't part of a row, because it must stay open and show the result after the row has disappeared.
  const [unlinking, setUnlinking] = useState<LinkedService>('tg');
  // Kept apart from `unlinking`, so closing the dialog doesn't change the service it is about. The
  // initial `tg` has no effect on the user, because a button sets the service before the dialog
  // opens.
  const [isAsked, setIsAsked] = useTabDialog();

  // Users without an e-mail can't unlink an account, because it may be their only way to sign in.
  const unlinkButton = (service: LinkedService) =>
    user?.email && (
      <RowButton
        text={t('profile:unlink_account')}
        fontWeight={isNewVariant ? 400 : 700}
        label={t(`profile:unlink_${service}`)}
        onClick={() => {
          // React applies both updates of this click in one render, so the dialog doesn't open
          // with the service of an earlier click.
          setUnlinking(service);
          setIsAsked(true);
        }}
        dataTestId={`profile_unlink_${service}`}
      />
    );

  // Telegram gets one unlink button at most. With a user name it stands in the second row beside
  // the name, and without one it moves up to the row with the ID. If the user has no e-mail,
  // `unlinkButton` yields nothing to show and the rows contain only the data.
  return (
    <>
      <div>
        <h3>{t('profile:telegram_title')}</h3>
        {user?.telegramId ? (
          <>
            <div className={styles.row}>
              <PaperPlaneIcon size="24px" />
              <span dir="auto">
                <b>{t('profile:telegram_id_label')}</b> {user.telegramId}
              </span>
              {!user.telegramUsername && unlinkButton('tg')}
            </div>
            {user.telegramUsername && (
              <div className={`${styles.row} ${styles.nameRow}`}>
                <TelegramName name={user.telegramUsername} />
                {unlinkButton('tg')}
              </div>
            )}
          </>
        ) : (
          <div className={styles.row}>
            <small>{t('profile:account_not_linked')}</small>
            {!appConfig.IS_INTERNATIONAL && (
              <RowButton
                text={t('common:link_account')}
                label={t('common:telegram_link')}
                onClick={() => openDialog('telegramLink')}
                dataTestId="profile_link_tg"
              />
            )}
          </div>
        )}
      </div>
      {user?.vkId && (
        <div>
          <h3>{t('profile:vkontakte_title')}</h3>
          <div className={styles.row}>
            <VkLogoIcon size="24px" />
            <span dir="auto">
              <b>{t('profile:vk_id_label')}</b> {user.vkId}
            </span>
            {unlinkButton('vk')}
          </div>
        </div>
      )}
      <UnlinkDialog service={unlinking} isOpen={isAsked} onClose={() => setIsAsked(false)} />
    </>
  );
}

/**
 * Returns a fragment, so that the icon and the link become direct children of the row, next to the
 * unlink button. The name is encoded for the address but displayed as it is.
 */
const TelegramName = ({ name }: { name: string }) => (
  <>
    <PersonOutlineIcon size="24px" />
    <a
      className={styles.telegramName}
      href={`https://t.me/${encodeURIComponent(name)}`}
      target="_blank"
      rel="noopener noreferrer"
    >
      @{name}
    </a>
  </>
);

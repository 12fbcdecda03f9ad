/*
 * Shows a dialog with a read-only link, a row of share targets and a copy button. The row is built
 * anew on each render from the title and link, so the addresses always match the current props.
 * The component holds no state of its own: the parent decides whether the dialog is open, and
 * `useCopy` reports whether the button should show the success text.
 */
import type { ReactNode } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { AppInput } from '~/foundation/ui/controls/AppInput';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { LineIcon } from '~/foundation/ui/icons/LineIcon';
import { MailIcon } from '~/foundation/ui/icons/MailIcon';
import { PaperPlaneIcon } from '~/foundation/ui/icons/PaperPlaneIcon';
import { VkLogoIcon } from '~/foundation/ui/icons/VkLogoIcon';
import { useCopy } from '~/foundation/ui/useCopy';
import styles from './ShareDialog.module.css';

interface ShareDialogProps {
  isOpen: boolean;
  onClose: () => void;
  /** The title of the chat. It is sent together with the link if the user shares the link in another app. */
  title: string;
  /**
   * Expected in plain form, because `shareTargets` encodes it. A link encoded beforehand would
   * have its percent signs encoded again.
   */
  link: string;
}

/** Shows the link to a published chat, so that the user can copy it or send it with another app. */
export function ShareDialog({ isOpen, onClose, title, link }: ShareDialogProps) {
  const { t } = useLanguage();
  const { isCopied, copy } = useCopy(() => link);

  // Focusing the field selects the whole link, so that the user can copy it by keyboard.
  // `noopener` keeps the opened page from reaching this window.
  return (
    <AppModal
      isOpen={isOpen}
      onClose={onClose}
      size="3xl"
      title={t('chat:share_link')}
      body={
        <>
          <AppInput
            size="md"
            readOnly
            data-autofocus
            aria-label={t('chat:share_link')}
            value={link}
            onFocus={({ target }) => target.select()}
          />
          <div className={styles.ways}>
            {shareTargets(title, link).map(({ name, href, icon }) => (
              <a key={name} href={href} target="_blank" rel="noopener noreferrer" aria-label={name} title={name}>
                {icon}
              </a>
            ))}
            <AppButton ml="auto" bg="var(--buttonPrimary)" color="var(--neutral-0)" onClick={copy}>
              {t(isCopied ? 'common:copy_success' : 'chat:copy')}
            </AppButton>
          </div>
        </>
      }
    />
  );
}

/**
 * `name` is also the React key, so it must be unique in this array.
 */
function shareTargets(title: string, link: string): { name: string; href: string; icon: ReactNode }[] {
  // Encoding keeps characters such as "&" from ending a parameter early: "A & B" becomes
  // "A%20%26%20B". WhatsApp gets title and link in one `text` parameter, joined by an encoded
  // space.
  const text = encodeURIComponent(title);
  const url = encodeURIComponent(link);
  return [
    { name: 'Telegram', href: `https://t.me/share/url?url=${url}&text=${text}`, icon: <PaperPlaneIcon size="20px" /> },
    { name: 'VK', href: `https://vk.com/share.php?url=${url}&title=${text}`, icon: <VkLogoIcon size="20px" /> },
    {
      name: 'WhatsApp',
      href: `https://wa.me/?text=${text}%20${url}`,
      icon: (
        <LineIcon viewBox="0 0 24 24" stroke={1.5} size="20px">
          <path d="m3.5 20.5 1.3-4.3a8.5 8.5 0 1 1 3.2 3.1l-4.5 1.2ZM9 8c-.5 3.5 3.5 7.5 7 7l.5-1.8-2.3-1-1 1a6 6 0 0 1-2.4-2.4l1-1-1-2.3L9 8Z" />
        </LineIcon>
      ),
    },
    {
      name: 'X',
      href: `https://x.com/intent/tweet?text=${text}&url=${url}`,
      icon: (
        <LineIcon viewBox="0 0 24 24" stroke={1.5} size="20px">
          <path d="M4 4h4l12 16h-4L4 4ZM19.5 4l-6.8 7.3M11 13.3 4.5 20" />
        </LineIcon>
      ),
    },
    { name: 'E-mail', href: `mailto:?subject=${text}&body=${url}`, icon: <MailIcon size="20px" /> },
  ];
}

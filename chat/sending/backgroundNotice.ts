// Tells a user who looks elsewhere that an answer has come.
import { getAssetPath } from '~/foundation/format/assets';

const LONGEST_TEXT = 100;

const ICONS = {
  default: ['favicon.ico', 'apple-touch-icon.png', 'favicon-32x32.png', 'favicon-16x16.png'],
  notify: ['favicon-notify.ico', 'apple-touch-icon-notify.png', 'favicon-notify-32x32.png', 'favicon-notify-16x16.png'],
} as const;
const ICON_LINKS = ['link[rel="icon"]', 'link[rel="apple-touch-icon"]', 'link[sizes="32x32"]', 'link[sizes="16x16"]'];

function setPageIcons(state: keyof typeof ICONS): void {
  ICON_LINKS.forEach((selector, index) => {
    const fileName = ICONS[state][index];
    if (fileName) document.querySelector(selector)?.setAttribute('href', getAssetPath(fileName));
  });
}

/** Asks for permission the first time. Never fails. */
export async function notifyAnswerInBackground(title: string, text: string): Promise<void> {
  if (document.hasFocus()) return;
  window.addEventListener('focus', () => setPageIcons('default'), { once: true });
  try {
    if (!('Notification' in window)) {
      setPageIcons('notify');
      return;
    }
    const { permission } = Notification;
    const isAllowed = (permission === 'default' ? await Notification.requestPermission() : permission) === 'granted';
    setPageIcons(isAllowed ? 'notify' : 'default');
    if (!isAllowed) return;
    const body = text.length > LONGEST_TEXT ? `${text.slice(0, LONGEST_TEXT)}...` : text;
    new Notification(title, { body, icon: getAssetPath('android-chrome-512x512.png') });
  } catch (failure) {
    console.error('notification error', failure);
  }
}

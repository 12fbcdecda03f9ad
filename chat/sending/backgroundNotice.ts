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

/** In the press that sends: when the answer is there, Firefox and Safari no longer ask. */
export function requestNotificationPermission(): void {
  if (!('Notification' in window) || Notification.permission !== 'default') return;
  try {
    // Without a permission it shows nothing. Android's browsers throw, and would do so with one.
    new Notification('');
  } catch {
    return;
  }
  Notification.requestPermission().catch(() => {});
}

/** The page's icon tells it too, unless the user has refused to be told. Never fails. */
export function notifyAnswerInBackground(title: string, text: string): void {
  if (document.hasFocus()) return;
  const permission = 'Notification' in window ? Notification.permission : 'default';
  if (permission === 'denied') return;
  setPageIcons('notify');
  window.addEventListener('focus', () => setPageIcons('default'), { once: true });
  if (permission !== 'granted') return;
  const body = text.length > LONGEST_TEXT ? `${text.slice(0, LONGEST_TEXT)}...` : text;
  try {
    new Notification(title, { body, icon: getAssetPath('android-chrome-512x512.png') });
  } catch (failure) {
    console.error('notification error', failure);
  }
}

// Tells users who look at another window or browser tab that an answer has come.
import { getAssetPath } from '~/foundation/format/assets';

const MAX_TEXT_LENGTH = 100;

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

/**
 * Asks the user to allow notifications. Must run during the click or key press that sends a question: when the answer
 * arrives, Firefox and Safari no longer ask the user.
 */
export function requestNotificationPermission(): void {
  if (!('Notification' in window) || Notification.permission !== 'default') return;
  try {
    // Tests whether the browser supports this constructor. Without permission, the notification isn't shown. Android's
    // browsers throw, and would do so with the permission, too.
    new Notification('');
  } catch {
    return;
  }
  Notification.requestPermission().catch(() => {});
}

/**
 * If the user is looking at another window or browser tab, changes the page's icon, and shows a notification if the
 * user has allowed notifications. Does nothing if the user has denied them. Never throws.
 */
export function notifyAnswerInBackground(title: string, text: string): void {
  if (document.hasFocus()) return;
  const permission = 'Notification' in window ? Notification.permission : 'default';
  if (permission === 'denied') return;
  setPageIcons('notify');
  window.addEventListener('focus', () => setPageIcons('default'), { once: true });
  if (permission !== 'granted') return;
  const body = text.length > MAX_TEXT_LENGTH ? `${text.slice(0, MAX_TEXT_LENGTH)}...` : text;
  try {
    const notification = new Notification(title, { body, icon: getAssetPath('android-chrome-512x512.png') });
    // Chrome and Edge do nothing else when the user clicks the notification.
    notification.onclick = () => window.focus();
  } catch (failure) {
    console.error('notification error', failure);
  }
}

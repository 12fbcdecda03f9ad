// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest';
import { notifyAnswerInBackground, requestNotificationPermission } from './backgroundNotice';

const iconAddress = () => document.querySelector('link')?.getAttribute('href');

// The spy on document.hasFocus must not outlive its test, because every test shares one jsdom
// document.
afterEach(() => vi.restoreAllMocks());

/**
 * Creates a fake browser. Like most browsers, it asks the user to allow notifications only during a click or key press.
 */
function openBrowser(permission: string, answer: string, isAndroid = false) {
  // Resets the icon between tests. There is only one link, so the selectors for the other three
  // icons find nothing and are skipped.
  document.head.innerHTML = '<link rel="icon" href="/favicon.ico">';
  vi.spyOn(document, 'hasFocus').mockReturnValue(false);
  const shown: unknown[] = [];
  const asked = vi.fn();
  let isPressed = true;
  class Notice {
    static permission = permission;
    static requestPermission = async () => {
      asked();
      // After the press, the permission stays as it was. A request made only when the answer
      // arrives would leave 'default', and the second row would count 0 notifications.
      if (isPressed) Notice.permission = answer;
      return Notice.permission;
    };
    /**
     * Gathers title and options in one array, so an entry of `shown` looks like ['News', { body,
     * icon }].
     */
    constructor(...notice: unknown[]) {
      if (isAndroid) throw new TypeError('Illegal constructor');
      // The trial call with an empty title runs while the permission is still 'default', so it
      // isn't counted.
      if (Notice.permission === 'granted') shown.push(notice);
    }
  }
  vi.stubGlobal('Notification', Notice);
  const endPress = () => {
    isPressed = false;
  };
  return { shown, asked, endPress };
}

// The columns are the permission at first, the user's answer, the number of notifications, and the
// icon while the user is away.
test.each([
  ['granted', 'granted', 1, '/favicon-notify.ico'],
  ['default', 'granted', 1, '/favicon-notify.ico'],
  ['default', 'default', 0, '/favicon-notify.ico'],
  ['default', 'denied', 0, '/favicon.ico'],
  ['denied', 'denied', 0, '/favicon.ico'],
])(
  'a notification needs the permission, and the icon changes unless the user has refused: %s, then %s',
  (permission, answer, count, icon) => {
    const { shown, asked, endPress } = openBrowser(permission, answer);
    requestNotificationPermission();
    // No await is needed before this: the fake request runs to its end synchronously and has
    // already stored the answer.
    endPress();
    expect(asked).toHaveBeenCalledTimes(permission === 'default' ? 1 : 0);
    notifyAnswerInBackground('News', 'a'.repeat(150));
    expect(shown).toHaveLength(count);
    expect(iconAddress()).toBe(icon);
    if (count) expect(shown[0]).toMatchObject(['News', { body: `${'a'.repeat(100)}...` }]);
    // The listener for this event exists only if the icon was changed. After a refusal, the icon
    // simply stays as it was.
    window.dispatchEvent(new Event('focus'));
    expect(iconAddress()).toBe('/favicon.ico');
  },
);

test('a browser that can not show notifications does not ask for the permission, and only its icon changes', () => {
  const { asked } = openBrowser('default', 'granted', true);
  requestNotificationPermission();
  notifyAnswerInBackground('News', 'text');
  expect(asked).not.toHaveBeenCalled();
  expect(iconAddress()).toBe('/favicon-notify.ico');
});

test('a user who looks at the page gets no notification', () => {
  openBrowser('granted', 'granted');
  vi.spyOn(document, 'hasFocus').mockReturnValue(true);
  notifyAnswerInBackground('News', 'text');
  expect(iconAddress()).toBe('/favicon.ico');
});

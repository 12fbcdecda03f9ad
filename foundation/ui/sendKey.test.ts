// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest';
import { isSendKey } from './sendKey';

/**
 * The iPad below reports this same user agent, and the Android tablet the one for Linux, so the
 * rows for a computer and for a tablet differ in the pointer, not in the user agent.
 */
const MAC = 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) Version/18.5 Safari/605.1.15';
const LINUX = 'Mozilla/5.0 (X11; Linux x86_64) Chrome/143.0.0.0 Safari/537.36';
/**
 * `page` and `visible` are width and height in pixels: `page` for the root element, `visible` for
 * the visual viewport, which shrinks when the user zooms in or a keyboard covers the page.
 */
const IPAD = { userAgent: MAC, pointer: 'coarse', page: [1024, 1290], visible: [1024, 1290] };
const ANDROID = { userAgent: LINUX, pointer: 'coarse', page: [1280, 700], visible: [1280, 700] };

afterEach(() => void vi.restoreAllMocks());

// Zooming halves both visible sides. 512 × 440 at twice the size is 1024 × 880, the same keyboard
// as in the row above it. 618 becomes 1236, which leaves only 54 of 1290 pixels covered. So the
// visible height means nothing without the widths: 618 is less than 880, yet here Enter sends.
test.each([
  { where: 'a Mac', device: { ...IPAD, pointer: 'fine' }, code: 'Enter', isSent: true },
  { where: 'a laptop with a touch screen', device: { ...ANDROID, pointer: 'fine' }, code: 'Enter', isSent: true },
  { where: 'a remote-controlled computer', device: { ...ANDROID, pointer: 'fine' }, code: '', isSent: true },
  { where: "an iPad's screen", device: { ...IPAD, visible: [1024, 880] }, code: 'Enter', isSent: false },
  { where: "a zoomed iPad's screen", device: { ...IPAD, visible: [512, 440] }, code: 'Enter', isSent: false },
  { where: "an iPad's real keyboard", device: { ...IPAD, visible: [1024, 1235] }, code: 'Enter', isSent: true },
  { where: "a zoomed iPad's real keyboard", device: { ...IPAD, visible: [512, 618] }, code: 'Enter', isSent: true },
  { where: "an Android tablet's screen", device: ANDROID, code: '', isSent: false },
  { where: "an Android tablet's real keyboard", device: ANDROID, code: 'Enter', isSent: true },
  { where: 'a phone', device: { ...ANDROID, userAgent: 'Linux; Android 15' }, code: 'Enter', isSent: false },
])('Enter on $where sends the text: $isSent', ({ device: { userAgent, pointer, page, visible }, code, isSent }) => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent);
  vi.spyOn(document.documentElement, 'clientWidth', 'get').mockReturnValue(page[0] ?? 0);
  vi.spyOn(document.documentElement, 'clientHeight', 'get').mockReturnValue(page[1] ?? 0);
  // Only the exact query for the row's pointer matches; any other media query gets false.
  vi.stubGlobal('matchMedia', (query: string) => ({ matches: query === `(pointer: ${pointer})` }));
  vi.stubGlobal('visualViewport', { width: visible[0], height: visible[1] });

  // The object has no `shiftKey` or `keyCode`, so neither Shift nor an input method can stop Enter
  // here. The result depends on `isMobileDevice` alone.
  const heard = vi.fn((event: KeyboardEvent) => isSendKey({ key: event.key, nativeEvent: event } as never));
  document.body.addEventListener('keydown', heard, { once: true });
  document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', code, bubbles: true }));
  expect(heard).toHaveReturnedWith(isSent);
});

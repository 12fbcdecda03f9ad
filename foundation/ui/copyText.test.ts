// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { copyText } from './copyText';

// Runs copyText with a fake clipboard that records the formats it gets. Each case names the
// system, its user agent and the formats expected there.
test.each([
  ['Android', 'Mozilla/5.0 (Linux; Android 10; K) AppleWebKit/537.36 Chrome/143.0.0.0 Mobile Safari/537.36', ['text']],
  ['a large Android tablet', 'Mozilla/5.0 (X11; Linux x86_64) Chrome/143.0.0.0 Safari/537.36', ['text']],
  ['Windows', 'Mozilla/5.0 (Windows NT 10.0; Win64; x64) Chrome/143.0.0.0 Safari/537.36', ['text/plain', 'text/html']],
])('on %s an answer is copied in the formats that text fields there can paste', async (system, userAgent, copied) => {
  const taken: string[] = [];
  const clipboard = {
    // Plain text is recorded as 'text', so it can't be mistaken for the 'text/plain' part of an
    // item.
    writeText: async () => void taken.push('text'),
    write: async ([item]: { types: string[] }[]) => void taken.push(...(item?.types ?? [])),
  };
  vi.stubGlobal('navigator', { userAgent, clipboard });
  // The tablet's user agent only says Linux, so its touch screen has to tell it from a desktop.
  vi.stubGlobal('matchMedia', () => ({ matches: system.includes('tablet') }));
  vi.stubGlobal(
    'ClipboardItem',
    class {
      types: string[];
      constructor(parts: Record<string, Blob>) {
        this.types = Object.keys(parts);
      }
    },
  );
  expect(await copyText('1. Pack', '<ol><li>Pack</li></ol>')).toBe(true);
  expect(taken).toEqual(copied);
});

// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { createPictureUrl, rasterizeIfSvg } from './safePicture';

/**
 * Each call puts a new mock in place of `URL.createObjectURL`, so `calls[0]` is the blob of this
 * call and not of an earlier row. Its type is what a browser would go by at the address.
 */
const typeAtAddress = (type: string) => {
  const make = vi.fn((_: Blob) => 'blob:file');
  URL.createObjectURL = make as typeof URL.createObjectURL;
  createPictureUrl(new File(['x'], 'logo.png', { type }));
  return make.mock.calls[0]?.[0].type;
};

test.each(['image/png', 'image/jpeg', 'image/x-icon', 'image/vnd.microsoft.icon'])('%s keeps its type', (type) => {
  expect(typeAtAddress(type)).toBe(type);
});

// One character outside letters, digits, `_`, `.` and `-` is enough to lose the type: the `+` in
// `image/anything+xml`, the `;` before a charset, the comma in the last row. `image/svg` has none
// and fails only at the lookahead.
test.each([
  '',
  'text/html',
  'text/xml',
  'application/xhtml+xml',
  'image/svg+xml',
  'image/SVG+XML',
  'image/svg+xml;charset=utf-8',
  'image/svg',
  'image/anything+xml',
  'image/png,text/html',
])('a file of the type "%s" gets a picture type, so that it never opens as a page', (type) => {
  expect(typeAtAddress(type)).toBe('image/png');
});

// `toBe` compares identity, so a copy with the same content would fail.
test('files that are no SVG are returned unchanged', async () => {
  for (const type of ['image/jpeg', 'image/png', 'text/html', '']) {
    const file = new File(['x'], 'a file', { type });
    expect(await rasterizeIfSvg(file)).toBe(file);
  }
});

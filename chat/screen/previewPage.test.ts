// @vitest-environment jsdom
import { expect, it, vi } from 'vitest';
import { createPreviewProps } from './previewPage';

/**
 * Decodes the part after the comma of the `data:` address. Without `src`, the result is empty.
 */
const read = ({ src = '' }: { src?: string }) => atob(src.split(',')[1] ?? '');

it.each([
  ['<img src="https://pictures.example/cat.png">', ['https://pictures.example', 'https://*.pictures.example']],
  ['<script src="//code.example/a.js">', ['https://code.example', 'https://*.code.example']],
  [`"https://{s}.map.example/{z}" wss://\${host}.api.example`, ['https://*.map.example', 'wss://*.api.example']],
  ['fetch("https://api.example:8080/v1")', ['https://api.example:8080', 'https://*.api.example:8080']],
  ['See HTTPS://Pictures.Example.', ['https://pictures.example']],
  ["https://x'; frame-src https://y", ['https://x', 'https://y']],
  ['@import url(https://fonts.googleapis.com/css2)', ['https://fonts.googleapis.com', 'https://fonts.gstatic.com']],
])('allows %s requests to the sites that it names', (html, sites) => {
  const policy = /content="([^"]*)"/.exec(read(createPreviewProps(html, true)))?.[1];
  expect(policy).toMatch(/; frame-src 'none'; object-src 'none'$/);
  expect(policy?.split(/[ ;]+/)).toEqual(expect.arrayContaining(sites));
});

it.each([
  'http://localhost/api',
  'https://LOCALHOST:8443/api http://api.localhost http://localhost.',
  '//localhost https://{s}.localhost',
])('allows %s no requests, because they would go to our own site', (html) => {
  // With no site left, nothing stands between "blob: " and the semicolon.
  expect(read(createPreviewProps(html, true))).toContain(" blob: ; frame-src 'none'");
});

it('allows no requests to parent domains of our site', () => {
  vi.stubGlobal('location', { hostname: 'app.ours.example' });
  // The first two hosts are suffixes of ".app.ours.example", and the third one ends with it.
  const page = read(createPreviewProps('https://ours.example https://example https://api.app.ours.example', true));
  // Restored before the assertion, so that a failure can't leave the stub to later tests.
  vi.unstubAllGlobals();
  expect(page).toContain(" blob: ; frame-src 'none'");
});

it('shows a page that is too long for an address without scripts and without requests', () => {
  // Base64 turns 3 bytes into 4 characters, so 1,600,000 spaces take about 2,133,000, above the
  // limit of 2,097,152.
  const { sandbox, srcDoc } = createPreviewProps(`https://pictures.example${' '.repeat(1_600_000)}`, true);
  expect(sandbox).toBe('');
  expect(srcDoc).toContain("data: blob: ; frame-src 'none'");
});

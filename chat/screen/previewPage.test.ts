// @vitest-environment jsdom
import { expect, it } from 'vitest';
import { framePage } from './previewPage';

const read = ({ src = '' }: { src?: string }) => atob(src.split(',')[1] ?? '');

it.each([
  ['<img src="https://pictures.example/cat.png">', 'https://pictures.example'],
  [
    'fetch("https://api.example:8080/v1"); new WebSocket("wss://api.example")',
    'https://api.example:8080 wss://api.example',
  ],
  ['See HTTPS://Pictures.Example.', 'https://pictures.example'],
  ["https://x'; frame-src https://y", 'https://x https://y'],
  ['@import url(https://fonts.googleapis.com/css2)', 'https://fonts.googleapis.com https://fonts.gstatic.com'],
  ['http://localhost/api', ''],
  ['https://LOCALHOST:8443/api http://api.localhost http://localhost.', ''],
])('lets %s ask no site but %j', (html, sites) => {
  expect(read(framePage(html, true))).toContain(` blob: ${sites}; frame-src 'none'`);
});

it('runs no page that is too long for an address, and lets it ask for nothing', () => {
  const { sandbox, srcDoc } = framePage(`https://pictures.example${' '.repeat(1_600_000)}`, true);
  expect(sandbox).toBe('');
  expect(srcDoc).toContain("data: blob: ; frame-src 'none'");
});

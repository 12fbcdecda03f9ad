// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest';
import { appConfig } from '~/foundation/config/appConfig';
import { type NativeBridge, nativeBridge, setNativeBridge } from '~/foundation/native/nativeBridge';
import { loadNews, parseNews } from './newsFeed';

/**
 * The `content` prefix has to be declared here. Otherwise `<content:encoded>` would be an XML
 * error, and `parseNews` would throw.
 */
const feed = (items: string) =>
  `<?xml version="1.0"?><rss xmlns:content="http://purl.org/rss/1.0/modules/content/"><channel><title>News</title>${items}</channel></rss>`;

test('returns the items in the order of the feed, with their content as plain text', () => {
  const items = parseNews(
    feed(`
      <item>
        <title>Fish &amp; chips</title><link>https://news.example/1</link>
        <enclosure url="https://news.example/1.png" type="image/png" length="0"/>
        <description><![CDATA[<p>One <b>bold</b>, word.</p><p>Two &lt;tags&gt;</p><script>alert(1)</script>]]></description>
        <pubDate>Thu, 25 Dec 2025 10:00:00 GMT</pubDate>
      </item>
      <item><title>Bare</title><link>https://news.example/2</link><content:encoded>Long form</content:encoded></item>`),
  );
  // The space between "word." and "Two" comes from the one that `toPlainText` puts before `</p>`.
  // The escaped `<tags>` survive as text, while the script is removed together with its code. The
  // second item has no description, so its content is taken from `content:encoded`.
  expect(items).toEqual([
    {
      title: 'Fish & chips',
      link: 'https://news.example/1',
      enclosure: { url: 'https://news.example/1.png' },
      content: 'One bold, word. Two <tags>',
      pubDate: 'Thu, 25 Dec 2025 10:00:00 GMT',
    },
    { title: 'Bare', link: 'https://news.example/2', enclosure: undefined, content: 'Long form', pubDate: undefined },
  ]);
});

// The HTML page is well-formed XML and fails only because it has no `rss > channel`. The last text
// is a feed that breaks off: without its final 9 characters it ends in `</chann`.
test.each(['', 'Bad gateway', '<html><body>Sign in</body></html>', feed('<item>').slice(0, -9)])(
  'a document that is not a feed throws: %j',
  (text) => {
    expect(() => parseNews(text)).toThrow();
  },
);

/**
 * Kept from before the tests replace the bridge. It is restored after each test, and is also the
 * base of the phone's bridge below.
 */
const browser = nativeBridge();
afterEach(() => setNativeBridge(browser));

// Changes the shared config object, which `loadNews` reads at each call. `CIS_LANGUAGES` is left
// as it is, so the cases below rely on the real list containing "kk" but not "de".
Object.assign(appConfig, {
  NEWS_SITE_URL_DOMESTIC: 'https://home.example',
  NEWS_SITE_URL_INTERNATIONAL: 'https://abroad.example',
});

test.each([
  ['kk', 'https://home.example', undefined],
  ['de', 'https://abroad.example', { 'Accept-Language': 'en-US,en;q=0.9' }],
])('the phone app loads the news in "%s" from the site for this language', async (language, site, headers) => {
  // Answers with a valid feed without items, so `loadNews` succeeds with an empty array and the
  // test can look at the request alone.
  const get = vi.fn<NativeBridge['http']['get']>(async () => ({ status: 200, headers: {}, data: feed('') }));
  setNativeBridge({ ...browser, isNative: true, http: { get } });

  expect(await loadNews(language)).toEqual([]);
  expect(get.mock.calls[0]?.[0]).toBe(`${site}/rss.xml`);
  // For the domestic site `get` receives no second argument, so the optional chain gives
  // `undefined`, as the table expects.
  expect(get.mock.calls[0]?.[1]?.headers).toEqual(headers);

  // Only the next call gets this answer. An object instead of text must be rejected before it
  // reaches the XML parser.
  get.mockResolvedValueOnce({ status: 200, headers: {}, data: { not: 'text' } });
  await expect(loadNews(language)).rejects.toThrow('Native HTTP response is not a string');
});

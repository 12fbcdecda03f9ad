import { expect, test } from 'vitest';
import { MAX_LINEAR_GROWTH, measureTimeGrowth } from '~/tests/timeGrowth';
import { findLinks, findWebPageAddress, uniqueLinks } from './linkFinder';

// In the case with "1.fm/radio", the slash marks a clear address, while "1.my" alone is taken for
// a list number and its word. "66.ru" needs no slash, because only a single digit before the dot
// counts as a list number.
test.each([
  ['', []],
  ['Read https://a.com/x?y=1#z, please', ['https://a.com/x?y=1#z']],
  ['«https://a.ru/x», (b.ru/y_(z))', ['https://a.ru/x', 'https://b.ru/y_(z)']],
  ['www.site.co.uk and news.ru/today', ['https://www.site.co.uk', 'https://news.ru/today']],
  ['HTTP://Example.COM', ['HTTP://Example.COM']],
  ['twice a.io twice a.io', ['https://a.io', 'https://a.io']],
  ['https://news.example.co.id/read/1 and http://a.ai:8080', ['https://news.example.co.id/read/1', 'http://a.ai:8080']],
  [
    'news.example.co.id/read/1 and api.a.com:8080/v1',
    ['https://news.example.co.id/read/1', 'https://api.a.com:8080/v1'],
  ],
  ['Write to anna.k@mail.example.com or anna.com@example.org', []],
  ['see a.com.', ['https://a.com']],
  ['see a.com-b and a.com_b', ['https://a.com']],
  ['not one: file.txt, 3.14, e.g. this, http://localhost:3000', []],
  ['logger.info("x"); date.today(); x.to(device); df.at[0]; this.store.app; self.app; System.Net', []],
  ['element.style.display = "none"; req.app.locals', []],
  ['I came home.It was late. See README.md and java.io.File', []],
  [
    'https://logger.info("x") www.A.Com this.app/x a.com.It (b.com)',
    ['https://logger.info', 'https://www.A.Com', 'https://this.app/x', 'https://a.com', 'https://b.com'],
  ],
  [
    'https://a.com/news/1، https://a.com/新闻/2的 a.com/x?y=1을',
    ['https://a.com/news/1', 'https://a.com/新闻/2', 'https://a.com/x?y=1'],
  ],
  ['1.My father is 80.\n2.Is it late? See mp3.com', ['https://mp3.com']],
  ['1.my father\n2.is it late?\n3.at-home care', []],
  ['1.fm/radio www.2.ru 66.ru 3.a.com', ['https://1.fm/radio', 'https://www.2.ru', 'https://66.ru', 'https://3.a.com']],
  ['https://a.com/wiki/C语言\r\nhttps://a.com/wiki/C语言 是什么', ['https://a.com/wiki/C语言', 'https://a.com/wiki/C']],
  ['pictures: a.com/cat.PNG https://b.ru/film.mp4?x', []],
  [`<a href="https://a.com"> <a href='b.ru/x.jpg'> c.org`, ['https://c.org']],
])('finds the links of %j', (text, links) => {
  // The comparison includes order and repetitions: "twice a.io twice a.io" must give two links,
  // since only uniqueLinks removes repeated ones.
  expect(findLinks(text)).toEqual(links);
});

test.each([
  ['news.example.co.id/read/1', 'https://news.example.co.id/read/1'],
  [' http://a.ai:8080/x ', 'http://a.ai:8080/x'],
  ['see a.com, please', 'https://a.com'],
  ['https://zh.a.com/wiki/C语言', 'https://zh.a.com/wiki/C语言'],
  ['menu', undefined],
])('finds the page in a field that holds %j', (text, link) => {
  expect(findWebPageAddress(text)).toBe(link);
});

test('a repeated link counts once', () => {
  expect(uniqueLinks(['a', 'b', 'a'])).toEqual(['a', 'b']);
});

test.each(['a', 'a.', 'a-', 'href="', 'http://', 'http://a.b\n'])('keeps pace with a long run of %j', (piece) => {
  const find = (length: number) => findLinks(piece.repeat(length / piece.length));
  expect(measureTimeGrowth(find, 200_000)).toBeLessThan(MAX_LINEAR_GROWTH);
});

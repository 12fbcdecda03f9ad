// Few files instead of a hundred: on a slow line each one costs more than its bytes. What the chat page needs comes in
// three pieces, so that no other page fetches more of it than it uses.
import { join } from 'node:path';

/** Names everything that the kit has. The bundler knows by itself which of it a page uses. */
const KIT = /@mantine[\\/]\w+[\\/]esm[\\/]index\.mjs$/;

interface Bundler {
  getModuleInfo(id: string): { importedIds: readonly string[] } | null;
}

/** What a page can't start without. Parts that load later aren't in it. */
function needsOf(pages: readonly string[], bundler: Bundler): Set<string> {
  const needs = new Set(pages.map((page) => join(import.meta.dirname, '../../pages', page)));
  // A set also visits what is added to it on the way.
  for (const id of needs) {
    if (KIT.test(id)) continue;
    for (const imported of bundler.getModuleInfo(id)?.importedIds ?? []) needs.add(imported);
  }
  return needs;
}

const known = new Map<readonly string[], Set<string>>();

function isNeeded(pages: readonly string[], id: string, bundler: Bundler): boolean {
  const needs = known.get(pages) ?? needsOf(pages, bundler);
  known.set(pages, needs);
  return needs.has(id);
}

const CHAT_PAGE = ['chat.tsx'];
const ENTRY_PAGES = ['sign-in.tsx', 'sign-up.tsx'];

const VISIT_PAGES = ['free-chat.tsx', 'share.tsx'];

/** Parts of every page that come right after it. */
const MENU = ['../frame/header/UserMenuList.tsx'];
const NEWS = ['../frame/news/PageNews.tsx', '../frame/news/NewsToggle.tsx'];

/** Each module belongs to the first piece of which it is needed by one page in every list. */
const PIECES: { name: string; needs: string[][]; of?: RegExp }[] = [
  // What nearly every page loads. A file of its own would cost the others more than these few bytes.
  { name: 'frame', needs: [ENTRY_PAGES, [...CHAT_PAGE, ...VISIT_PAGES]] },
  // What the menu and the news share with the chat page. Visitors open them on the entry pages, where nobody talks.
  { name: 'crumbs', needs: [[...MENU, ...NEWS], CHAT_PAGE] },
  { name: 'talk', needs: [CHAT_PAGE, [...VISIT_PAGES, 'images.tsx', 'profile.tsx']] },
  { name: 'chat', needs: [CHAT_PAGE] },
  // The rest of what the entry pages share. Dialogs everywhere use its buttons and fields, and some of them its forms.
  { name: 'controls', needs: ENTRY_PAGES.map((page) => [page]), of: /@mantine|foundation[\\/]ui/ },
  { name: 'forms', needs: ENTRY_PAGES.map((page) => [page]), of: /react-hook-form/ },
  { name: 'entry', needs: ENTRY_PAGES.map((page) => [page]) },
  { name: 'menu', needs: [MENU] },
  { name: 'news', needs: [NEWS] },
];

const FRAME = /(pages[\\/]root|frame[\\/]layout[\\/]PageLayout)\.tsx$/;

/** For the bundler. A module goes to the first group that wants it, and takes along what it needs itself. */
export const codeGroups = PIECES.map(({ name, needs, of }, index) => ({
  priority: PIECES.length - index,
  name: (id: string, bundler: Bundler) => {
    const isWanted = (!of || of.test(id)) && needs.every((pages) => isNeeded(pages, id, bundler));
    return isWanted || (name === 'frame' && FRAME.test(id)) ? name : null;
  },
}));

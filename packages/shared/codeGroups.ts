// Groups the client's modules into a few files instead of a hundred, because on a slow connection each file costs more
// than its bytes. The code of the chat page is in several files, so that no other page loads more of it than it uses.
import { join } from 'node:path';

/**
 * This module of Mantine imports everything that Mantine has, so its imports don't show what a page needs. The bundler
 * itself finds out which parts a page uses.
 */
const MANTINE_INDEX = /@mantine[\\/]\w+[\\/]esm[\\/]index\.mjs$/;

interface Bundler {
  getModuleInfo(id: string): { importedIds: readonly string[] } | null;
}

/** Returns the modules that the pages can't start without. Parts that load later aren't included. */
function needsOf(pages: readonly string[], bundler: Bundler): Set<string> {
  const needs = new Set(pages.map((page) => join(import.meta.dirname, '../../pages', page)));
  // The loop also visits the modules that are added to the set meanwhile.
  for (const id of needs) {
    if (MANTINE_INDEX.test(id)) continue;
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

/** Parts of every page that load after its start. */
const MENU = ['../frame/header/UserMenuList.tsx'];
const NEWS = ['../frame/news/PageNews.tsx', '../frame/news/NewsToggle.tsx'];

/**
 * The groups in order. A module belongs to the first group that fits. `needs` contains lists of pages: in each list, at
 * least one page must need the module. If the group has `of`, the module's path must match it, too.
 */
const GROUPS: { name: string; needs: string[][]; of?: RegExp }[] = [
  // Code that nearly every page loads. The few pages that don't need it load it, too, because a separate file would
  // cost the others more.
  { name: 'frame', needs: [ENTRY_PAGES, [...CHAT_PAGE, ...VISIT_PAGES]] },
  // Code that the chat page shares with the menu or the news. It has its own file, because visitors also open the menu
  // and the news on the sign-in and sign-up pages, which load no chat code.
  { name: 'crumbs', needs: [[...MENU, ...NEWS], CHAT_PAGE] },
  { name: 'talk', needs: [CHAT_PAGE, [...VISIT_PAGES, 'images.tsx', 'profile.tsx']] },
  { name: 'chat', needs: [CHAT_PAGE] },
  // The next three groups are the rest of the code that the sign-in and sign-up pages share. Dialogs on all pages use
  // "controls", and some dialogs use "forms", so these two have their own files.
  { name: 'controls', needs: ENTRY_PAGES.map((page) => [page]), of: /@mantine|foundation[\\/]ui/ },
  { name: 'forms', needs: ENTRY_PAGES.map((page) => [page]), of: /react-hook-form/ },
  { name: 'entry', needs: ENTRY_PAGES.map((page) => [page]) },
  { name: 'menu', needs: [MENU] },
  { name: 'news', needs: [NEWS] },
];

const FRAME = /(pages[\\/]root|frame[\\/]layout[\\/]PageLayout)\.tsx$/;

/**
 * Tells the bundler which of the client's modules to put together into one file. The groups take their modules in
 * order. A group also takes everything that its modules import, except what an earlier group has taken.
 */
export const codeGroups = GROUPS.map(({ name, needs, of }, index) => ({
  priority: GROUPS.length - index,
  name: (id: string, bundler: Bundler) => {
    const isWanted = (!of || of.test(id)) && needs.every((pages) => isNeeded(pages, id, bundler));
    return isWanted || (name === 'frame' && FRAME.test(id)) ? name : null;
  },
}));

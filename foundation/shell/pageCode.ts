// The code of the router's pages, as the router's own list names it. The router loads the page anew when any of it fails
// to come, so it is fetched before the router hears of the way there.
import { matchRoutes } from 'react-router';
import { fetchCode, isCodeFetched } from '~/foundation/http/codeFiles';

interface PageRoute {
  id: string;
  path?: string;
  index?: boolean;
  parentId?: string;
  module: string;
  imports?: string[];
  css?: string[];
}

declare global {
  interface Window {
    __reactRouterManifest?: { routes: Record<string, PageRoute> };
  }
}

/** The files of the page that an address leads to. */
function filesOf(pathname: string): string[] {
  const pages = Object.values(window.__reactRouterManifest?.routes ?? {}).filter(({ parentId }) => parentId);
  const routes = pages.map(({ id, path, index }) => (index ? { id, index } : { id, path }));
  const id = matchRoutes(routes, pathname)?.[0]?.route.id;
  return pages
    .filter((page) => page.id === id)
    .flatMap(({ module, imports = [], css = [] }) => [module, ...imports, ...css.map((file) => file.replace('#', ''))]);
}

export const isPageCodeFetched = (pathname: string): boolean => isCodeFetched(filesOf(pathname));
export const fetchPageCode = (pathname: string): Promise<void> => fetchCode(filesOf(pathname));

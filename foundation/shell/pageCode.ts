// Loads the code of a page before the router navigates there. Otherwise a file that fails to load would make the router
// reload the whole browser tab. The router's own manifest lists the files.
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

/** Returns the files of the page that belongs to a path. */
function filesOf(pathname: string): string[] {
  const pages = Object.values(window.__reactRouterManifest?.routes ?? {}).filter(({ parentId }) => parentId);
  const routes = pages.map(({ id, path, index }) => (index ? { id, index } : { id, path }));
  const id = matchRoutes(routes, pathname)?.[0]?.route.id;
  return pages
    .filter((page) => page.id === id)
    .flatMap(({ module, imports = [], css = [] }) => [module, ...imports, ...css.map((file) => file.replace('#', ''))]);
}

export const isPageCodeFetched = (pathname: string): boolean => isCodeFetched(filesOf(pathname));
/** Fetches the code files of the page at this path, without running them. */
export const fetchPageCode = (pathname: string): Promise<void> => fetchCode(filesOf(pathname));

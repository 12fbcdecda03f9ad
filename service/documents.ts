// Documents and guides of the service's site. The stand-in has none of its own, and says so.
import { Hono } from 'hono';
import { html } from 'hono/html';
import { languageOf } from './language';
import { showPage } from './page';
import type { ServiceEnv } from './state';

const NOTICE = {
  en: ['Document', 'The real service publishes this document here.'],
  ru: ['Документ', 'Настоящий сервис публикует этот документ здесь.'],
} as const;

export function documentRoutes() {
  const routes = new Hono<ServiceEnv>();
  for (const path of ['/docs/*', '/guides/*']) {
    routes.get(path, (c) => {
      const [title, text] = NOTICE[languageOf(c)];
      return showPage(c, title, html`<h1>${title}</h1><p>${text}</p>`);
    });
  }
  return routes;
}

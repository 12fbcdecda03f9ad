// The documents, guides and price page of the service's site. The demo service shows a placeholder for each.
import { Hono } from 'hono';
import { html } from 'hono/html';
import { languageOf } from '../language';
import type { ServiceEnv } from '../state';
import { showPage } from './page';

const ENGLISH = ['A page of the service', 'The real service shows a page of its own here.'];
const RUSSIAN = ['Страница сервиса', 'Настоящий сервис показывает здесь свою страницу.'];

/** Returns the routes that show a placeholder for the site's own documents, guides and price page. */
export function documentRoutes() {
  const routes = new Hono<ServiceEnv>();
  for (const path of ['/docs/*', '/guides/*', '/price']) {
    routes.get(path, (c) => {
      const [title = '', text = ''] = languageOf(c) === 'ru' ? RUSSIAN : ENGLISH;
      return showPage(c, title, html`<h1>${title}</h1><p>${text}</p>`);
    });
  }
  return routes;
}

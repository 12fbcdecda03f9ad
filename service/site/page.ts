// The layout of the pages that the service itself shows, such as payments, consents and news articles.
import type { Context } from 'hono';
import { html } from 'hono/html';
import { languageOf } from '../language';

type Markup = ReturnType<typeof html>;

const STYLE = `
  :root { color-scheme: light dark; }
  body { margin: 0 auto; padding: 48px 16px; max-width: 560px; font: 16px/1.5 system-ui, sans-serif; }
  img { width: 100%; border-radius: 12px; }
  h1 { font-size: 28px; line-height: 1.25; }
  button { padding: 12px 24px; border: 0; border-radius: 8px; background: #2563eb; color: #fff; font: inherit; cursor: pointer; }
  a { color: #3b82f6; }
  code { padding: 4px 8px; border-radius: 6px; background: #8883; overflow-wrap: anywhere; }
`;

/** Sends an HTML page in the layout of the service's own pages. */
export function showPage(c: Context, title: string, content: Markup): Response | Promise<Response> {
  return c.html(
    html`<!doctype html>
      <html lang="${languageOf(c)}">
        <head>
          <meta charset="utf-8" />
          <meta name="viewport" content="width=device-width" />
          <title>${title} – Tavrin</title>
          <style>
            ${STYLE}
          </style>
        </head>
        <body>
          ${content}
        </body>
      </html>`,
  );
}

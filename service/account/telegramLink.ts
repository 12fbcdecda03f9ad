// Connects an account with Telegram. The demo service shows a page in place of the Telegram bot.
import { randomInt } from 'node:crypto';
import { type Context, Hono } from 'hono';
import { html } from 'hono/html';
import { ServiceFailure } from '../failure';
import { languageOf } from '../language';
import { originOf } from '../request';
import { showPage } from '../site/page';
import type { Account, ServiceEnv, ServiceState } from '../state';
import { createOneTimeTokens } from './oneTimeTokens';
import { requireSession } from './sessions';

function bind({ user }: Account, telegramId: string, telegramUsername: string) {
  Object.assign(user, { telegramId, telegramUsername });
}

/** Returns the routes that connect an account with Telegram. */
export function telegramLinkRoutes(state: ServiceState) {
  const signedIn = requireSession(state);
  const links = createOneTimeTokens<Account>();
  const routes = new Hono<ServiceEnv>();

  routes.get('/connect-telegram/link', signedIn, (c) =>
    c.json({ link: `${originOf(c)}/api/connect-telegram/${links.issue(c.var.account)}` }),
  );

  const showBot = (c: Context, title: string, action: ReturnType<typeof html>) =>
    showPage(c, title, html`<h1>🤖 Tavrin</h1><p>${title}</p>${action}`);

  routes.get('/connect-telegram/:link', (c) => {
    const isRussian = languageOf(c) === 'ru';
    return showBot(
      c,
      isRussian
        ? 'Связать этот Telegram с аккаунтом на сайте?'
        : 'Connect this Telegram with your account on the site?',
      html`<form method="post"><button>${isRussian ? 'Связать' : 'Connect'}</button></form>`,
    );
  });

  routes.post('/connect-telegram/:link', (c) => {
    const account = links.take(c.req.param('link'));
    if (!account) throw new ServiceFailure(410, 'link_used');
    const identifier = String(randomInt(100_000_000, 999_999_999));
    bind(account, identifier, `visitor_${identifier}`);
    const isRussian = languageOf(c) === 'ru';
    return showBot(
      c,
      isRussian
        ? 'Готово. Вернитесь на сайт: эту вкладку можно закрыть.'
        : 'Done. Go back to the site: this tab can be closed.',
      html`<a href="/profile?tab=subscribe">${isRussian ? 'Профиль' : 'Profile'}</a>`,
    );
  });

  /**
   * Telegram's own button leads to this route. The demo service can't check Telegram's signature, so it only links the
   * account of the user who is signed in.
   */
  routes.get('/user-sync/telegram', signedIn, (c) => {
    const { user_id: userId, id, username = '' } = c.req.query();
    const isOwn = Number(userId) === c.var.account.user.id;
    if (!isOwn || !id) return c.redirect('/404?sync-accounts=false');
    bind(c.var.account, id, username);
    return c.redirect('/profile?sync-accounts=true');
  });

  return routes;
}

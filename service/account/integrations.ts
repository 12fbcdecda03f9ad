// Connects the account with cloud drives of other providers. With the real service, the provider shows the page on
// which the user agrees. In this demo, the service shows such a page itself.
import { randomBytes } from 'node:crypto';
import { Hono } from 'hono';
import { html } from 'hono/html';
import { z } from 'zod';
import { ServiceFailure } from '../failure';
import { languageOf } from '../language';
import { storeDocument } from '../media/files';
import { originOf, readBody } from '../request';
import { showPage } from '../site/page';
import type { Account, ServiceEnv, ServiceState } from '../state';
import { createOneTimeTokens } from './oneTimeTokens';
import { requireSession } from './sessions';

/**
 * The order matters: the consent page picks the title by index, 0 for English and 1 for Russian.
 */
type Words = [en: string, ru: string];

/**
 * The client chooses access rights by `key`. What is stored and reported for a connected drive is
 * the provider's own name for the right, `scope`.
 */
interface Drive {
  title: Words;
  scopes: { key: string; scope: string; title: Words; description: Words }[];
}

/**
 * The keys are the provider names in the routes' paths. A new entry here is enough for a drive to
 * appear in the configuration and to get a consent page.
 */
const DRIVES = new Map<string, Drive>([
  [
    'google',
    {
      title: ['Google Drive', 'Google Диск'],
      scopes: [
        {
          key: 'drive_files',
          scope: 'https://www.googleapis.com/auth/drive.file',
          title: ['Chosen files', 'Выбранные файлы'],
          description: ['Reading the files that you choose', 'Чтение файлов, которые вы выберете'],
        },
        {
          key: 'drive_read',
          scope: 'https://www.googleapis.com/auth/drive.readonly',
          title: ['All files', 'Все файлы'],
          description: ['Looking through your files to choose from', 'Просмотр ваших файлов для выбора'],
        },
      ],
    },
  ],
  [
    'yandex',
    {
      title: ['Yandex Disk', 'Яндекс Диск'],
      scopes: [
        {
          key: 'disk_read',
          scope: 'cloud_api:disk.read',
          title: ['Files', 'Файлы'],
          description: ['Reading the files that you choose', 'Чтение файлов, которые вы выберете'],
        },
      ],
    },
  ],
]);

/**
 * What the user is asked to agree to. The consent page checks no session, so the token for this
 * object is what ties the answer to the account.
 */
interface Consent {
  account: Account;
  provider: string;
  scopes: string[];
}

/** Returns the routes that connect an account with cloud drives. */
export function integrationRoutes(state: ServiceState) {
  const signedIn = requireSession(state);
  const consents = createOneTimeTokens<Consent>();
  // Maps each account to its drives, and each drive to the scopes granted. The weak keys let an
  // entry go together with its account object.
  const connected = new WeakMap<Account, Map<string, string[]>>();
  const routes = new Hono<ServiceEnv>();

  // For an account without drives this returns a new map that isn't stored yet. Whoever adds a
  // drive must therefore put the map into `connected`, as the consent route does. Deleting from
  // the new map does no harm.
  const drivesOf = (account: Account) => connected.get(account) ?? new Map<string, string[]>();

  function requireDrive(account: Account) {
    if (!drivesOf(account).has('google')) throw new ServiceFailure(409, 'drive_not_connected');
  }

  // Turns an unknown provider in the path into status 404, before a consent is issued or a page is
  // shown.
  function findDrive(provider: string): Drive {
    const drive = DRIVES.get(provider);
    if (!drive) throw new ServiceFailure(404, 'not_found');
    return drive;
  }

  routes.get('/integrations/config', signedIn, (c) => {
    const say = ([en, ru]: Words) => (languageOf(c) === 'ru' ? ru : en);
    // The translated title and description replace the pairs of the spread scope, while `key` and
    // `scope` go out unchanged.
    return c.json(
      [...DRIVES].map(([provider, { title, scopes }]) => ({
        provider,
        title: say(title),
        scopes: scopes.map((scope) => ({ ...scope, title: say(scope.title), description: say(scope.description) })),
      })),
    );
  });

  routes.get('/integrations/status', signedIn, (c) => {
    const { account } = c.var;
    // The demo knows no separate address at the provider, so each drive shows the account's own
    // e-mail, or an empty text if it has none.
    const email = account.user.email ?? '';
    return c.json({ providers: [...drivesOf(account)].map(([provider, scopes]) => ({ provider, scopes, email })) });
  });

  routes.post('/integrations/:provider/auth-url', signedIn, async (c) => {
    const provider = c.req.param('provider');
    const drive = findDrive(provider);
    const { scopeKeys } = await readBody(c, z.object({ scopeKeys: z.array(z.string()).min(1) }));
    // Goes through the drive's scopes rather than the keys sent. Unknown keys drop out, repeated
    // keys count once, and the order is that of `DRIVES`. For Google, the keys `drive_read` and
    // `other` give just the one scope ending in `drive.readonly`.
    const scopes = drive.scopes.filter(({ key }) => scopeKeys.includes(key)).map(({ scope }) => scope);
    const consent = consents.issue({ account: c.var.account, provider, scopes });
    return c.json({ url: `${originOf(c)}/api/integrations/consent/${provider}/${consent}` });
  });

  // Only shows the question and doesn't take the token, so the page can be reloaded. The form has
  // no `action`, so the browser posts the answer to this same address, and the token comes back
  // with it.
  routes.get('/integrations/consent/:provider/:consent', (c) => {
    const isRussian = languageOf(c) === 'ru';
    const title = findDrive(c.req.param('provider')).title[isRussian ? 1 : 0];
    return showPage(
      c,
      title,
      html`<h1>${title}</h1>
        <p>${isRussian ? 'Tavrin просит доступ к вашим файлам.' : 'Tavrin asks for access to your files.'}</p>
        <form method="post">
          <button name="answer" value="allow">${isRussian ? 'Разрешить' : 'Allow'}</button>
          <button name="answer" value="refuse">${isRussian ? 'Отказать' : 'Refuse'}</button>
        </form>`,
    );
  });

  routes.post('/integrations/consent/:provider/:consent', async (c) => {
    // Taken before the answer is read, so a refusal uses up the token as well. To try again, the
    // client has to ask for a new address.
    const consent = consents.take(c.req.param('consent'));
    const { answer } = await c.req.parseBody();
    // An expired or used token ends like a refusal. Status 303 makes the browser load the profile
    // with GET after the form's POST.
    if (!consent || answer !== 'allow') return c.redirect('/profile?integration_error=access_denied', 303);
    // `Map.set` returns the map itself, so this line adds the drive and stores the map in one
    // step. Other drives stay connected, and connecting the same drive again replaces its scopes.
    // The provider comes from the consent, not from the path.
    connected.set(consent.account, drivesOf(consent.account).set(consent.provider, consent.scopes));
    return c.redirect(`/profile?integration_success=${consent.provider}`, 303);
  });

  routes.delete('/integrations/:provider', signedIn, (c) => {
    drivesOf(c.var.account).delete(c.req.param('provider'));
    return c.json({});
  });

  /**
   * Returns a fixed text in place of the file's content, because the demo service can't read other providers' drives.
   */
  routes.post('/integrations/files/process', signedIn, async (c) => {
    const file = z.object({ provider: z.string(), fileId: z.string(), fileName: z.string(), mimeType: z.string() });
    const { fileName } = await readBody(c, file);
    // Comes after the body is read, so a malformed request fails for its body even if no drive is
    // connected.
    requireDrive(c.var.account);
    const text =
      languageOf(c) === 'ru'
        ? `Локальный сервис не читает внешние диски. Этот текст заменяет файл «${fileName}».`
        : `The local service reads no outside drives. This text stands in for the file “${fileName}”.`;
    // The client gets the text at once, and also an id under which the same text is stored as a
    // document.
    return c.json({ text, fileId: storeDocument(state, { name: fileName, text }) });
  });

  routes.get('/integrations/google/token', signedIn, (c) => {
    requireDrive(c.var.account);
    // A random text of 32 characters, new for each request and stored nowhere. No provider issued
    // it, so it opens no real drive.
    return c.json({ accessToken: randomBytes(24).toString('base64url') });
  });

  return routes;
}

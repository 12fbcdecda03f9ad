/*
 * Checks where a build gets its model lists when the service refuses visitors. Without a saved
 * file the refusal must fail the build, and with one the file's lists are used unchanged. A file
 * that lacks a language, or has only empty lists for it, must fail too.
 */
import { once } from 'node:events';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { readListsInAllLanguages } from './modelLists';
import { readListsForBuild } from './visitorModels';

it('never replaces the models of a service, unless a setting names a file with other models', async () => {
  const service = createServer((_, response) => response.writeHead(401).end('{"message":"Only for accounts."}')).listen(
    0,
    '127.0.0.1',
  );
  await once(service, 'listening');
  const SERVICE_URL = `http://127.0.0.1:${(service.address() as AddressInfo).port}`;
  const folder = mkdtempSync(join(tmpdir(), 'models-'));
  const VISITOR_MODELS_FILE = join(folder, 'models.json');
  try {
    await expect(readListsForBuild({ SERVICE_URL })).rejects.toThrow(/status 401.*Only for accounts/);

    // Each language's list holds its own code, so lists swapped between languages would fail the
    // comparison.
    const saved = await readListsInAllLanguages(async (language) => ({
      textGroup: {},
      lists: { chat: { all: [language] } },
    }));
    writeFileSync(VISITOR_MODELS_FILE, JSON.stringify(saved));
    expect(await readListsForBuild({ SERVICE_URL, VISITOR_MODELS_FILE })).toEqual(saved);

    // `JSON.stringify` leaves out keys whose value is undefined, so the file has no "ru" entry at
    // all.
    writeFileSync(VISITOR_MODELS_FILE, JSON.stringify({ ...saved, ru: undefined }));
    await expect(readListsForBuild({ SERVICE_URL, VISITOR_MODELS_FILE })).rejects.toThrow(/none for "ru"/);

    // This entry has both `textGroup` and `lists`, so it passes the check for a missing language
    // and fails only later, in `readListsInAllLanguages`.
    const empty = { textGroup: {}, lists: { chat: { actual: [], all: [] } } };
    writeFileSync(VISITOR_MODELS_FILE, JSON.stringify({ ...saved, ru: empty }));
    await expect(readListsForBuild({ SERVICE_URL, VISITOR_MODELS_FILE })).rejects.toThrow(/empty for "ru"/);
  } finally {
    service.close();
    rmSync(folder, { recursive: true });
  }
});

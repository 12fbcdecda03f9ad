// Saves a service's model lists in a file. The build reads this file if the setting VISITOR_MODELS_FILE names it. Needs
// the session token of an account:
//
//   SERVICE_URL=https://service.example SESSION_TOKEN=… npx tsx service/site/saveModels.ts FILE
import { writeFileSync } from 'node:fs';
import { openService } from '../openService';
import { exitWithError } from '../settings';
import { fetchModelLists, readListsInAllLanguages } from './modelLists';

const [file] = process.argv.slice(2);
if (!file || !process.env.SERVICE_URL) exitWithError('Set SERVICE_URL, and name the file to write.');

const token = process.env.SESSION_TOKEN?.trim() ?? '';
// Checks the token before it becomes part of a header, because the error message about an invalid header would contain
// the token.
if (/[^ -~]/.test(token)) exitWithError('SESSION_TOKEN holds a line break or another character that no cookie has.');

try {
  const { app } = openService(process.env);
  const lists = await readListsInAllLanguages((language) => fetchModelLists(app, language, token));
  writeFileSync(file, JSON.stringify(lists));
  console.log(`Saved the models in ${Object.keys(lists).length} languages.`);
} catch (failure) {
  exitWithError(`Nothing saved: ${(failure as Error).message}`);
}

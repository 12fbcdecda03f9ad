// Checks that files only import from their own folder and from folders that come earlier in the list `FOLDERS`. Also
// checks that no two file names differ only in upper and lower case, because macOS and Windows treat such names as the
// same.
import { execFileSync } from 'node:child_process';
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';
import { expect, test } from 'vitest';

/**
 * From the lowest folder to the highest. No file can import from a folder that comes after its own. 'chat', 'media'
 * and 'account' stand for the files at their top.
 */
const FOLDERS = [
  'foundation/native',
  'foundation/config',
  'foundation/format',
  'foundation/http',
  'foundation/api',
  'foundation/shell',
  'foundation/ui',
  'plans',
  'frame',
  'models',
  'settings',
  'prompts',
  'voice',
  'messages',
  'attachments',
  'chat',
  'chat/questions',
  'chat/drafts',
  'chat/changes',
  'chat/list',
  'chat/assistants',
  'chat/sending',
  'chat/conversation',
  'chat/integrations',
  'chat/panes',
  'chat/screen',
  'media',
  'media/orders',
  'media/grid',
  'media/styles',
  'media/viewer',
  'media/video',
  'media/studio',
  'media/chatPage',
  'media/gallery',
  'visitors',
  'account',
  'account/payment',
  'account/telegram',
  'account/auth',
  'account/cancellation',
  'account/onboarding',
  'account/packages',
  'account/subscription',
  'account/tokens',
  'account/dialogs',
  'account/profile',
  'pages',
];

const root = join(import.meta.dirname, '..');
const levelOf = (path: string) => FOLDERS.findLastIndex((folder) => path.startsWith(`${folder}/`));
/** The tests inside `chat/` can use all of it. */
const isChatTest = (file: string) => file.startsWith('chat/testing/') || /^chat\/.*\.test\.tsx?$/.test(file);
const ownLevelOf = (file: string) => (isChatTest(file) ? levelOf('chat/screen/') : levelOf(file));

function importsOf(file: string): string[] {
  const source = readFileSync(join(root, file), 'utf8');
  const names = [...source.matchAll(/(?:from|import|import\()\s*'([.~][^']*)'/g)].map((match) => match[1] ?? '');
  return names.map((name) =>
    name.startsWith('~/') ? name.slice(2) : relative(root, join(root, dirname(file), name)).replaceAll('\\', '/'),
  );
}

test('no file imports from a folder above its own', () => {
  const topFolders = new Set(FOLDERS.map((folder) => folder.replace(/\/.*/, '')));
  const files = [...topFolders]
    .flatMap((folder) =>
      readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' }).map((name) => `${folder}/${name}`),
    )
    .filter((name) => /\.tsx?$/.test(name));
  const upward = files.flatMap((file) =>
    importsOf(file)
      .filter((target) => levelOf(target) > ownLevelOf(file))
      .map((target) => `${file} → ${target}`),
  );
  expect(files.length).toBeGreaterThan(0);
  expect(upward).toEqual([]);
});

test('no two files in a folder have names that macOS or Windows treats as the same', () => {
  const names = execFileSync('git', ['ls-files', '--cached', '--others', '--exclude-standard'], {
    cwd: root,
    encoding: 'utf8',
  })
    .trim()
    .split('\n')
    .filter((name) => existsSync(join(root, name)));
  // Ignores the extensions .ts and .tsx, because an import without an extension could find either file.
  const withoutEnding = (name: string) => name.replace(/\.tsx?$/, '').toLowerCase();
  const seen = new Map<string, string>();
  const clashes = names.flatMap((name) => {
    const earlier = seen.get(withoutEnding(name));
    seen.set(withoutEnding(name), name);
    return earlier ? [`${earlier} ~ ${name}`] : [];
  });
  expect(names.length).toBeGreaterThan(0);
  expect(clashes).toEqual([]);
});

// Imports point one way through the house: a room never knows what lies above it.
import { execFileSync } from 'node:child_process';
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';
import { expect, test } from 'vitest';

/** From the ground up. */
const ROOMS = [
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
  'media',
  'visitors',
  'account',
  'pages',
];

const root = join(import.meta.dirname, '..');
const floorOf = (path: string) => ROOMS.findIndex((room) => path.startsWith(`${room}/`));

function importsOf(file: string): string[] {
  const source = readFileSync(join(root, file), 'utf8');
  const names = [...source.matchAll(/(?:from|import|import\()\s*'([.~][^']*)'/g)].map((match) => match[1] ?? '');
  return names.map((name) =>
    name.startsWith('~/') ? name.slice(2) : relative(root, join(root, dirname(file), name)).replaceAll('\\', '/'),
  );
}

test('no file imports from a folder above its own', () => {
  const files = ROOMS.filter((room) => existsSync(join(root, room)))
    .flatMap((room) =>
      readdirSync(join(root, room), { recursive: true, encoding: 'utf8' }).map((name) => `${room}/${name}`),
    )
    .filter((name) => /\.tsx?$/.test(name));
  const upward = files.flatMap((file) =>
    importsOf(file)
      .filter((target) => floorOf(target) > floorOf(file))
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
  // An import without its ending finds either of them.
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

// Imports point one way through the house: a room never knows what lies above it.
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
  'chat',
  'media',
  'visitors',
  'account',
  'pages',
];

const root = join(import.meta.dirname, '..');
/**
 * Returns -1 for a path outside the listed rooms, so an import of such a file never counts as
 * upward. The added slash makes the room match as a whole folder name, not as the start of a
 * longer one.
 */
const floorOf = (path: string) => ROOMS.findIndex((room) => path.startsWith(`${room}/`));

function importsOf(file: string): string[] {
  const source = readFileSync(join(root, file), 'utf8');
  const names = [...source.matchAll(/(?:from|import|import\()\s*'([.~][^']*)'/g)].map((match) => match[1] ?? '');
  // Both forms end as a path from the root with forward slashes, as floorOf needs. In 'chat/a.ts',
  // '~/plans/b' and '../plans/b' both become 'plans/b'.
  return names.map((name) =>
    name.startsWith('~/') ? name.slice(2) : relative(root, join(root, dirname(file), name)).replaceAll('\\', '/'),
  );
}

test('no file imports from a room above its own', () => {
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
  // Without this check, an empty file list would give an empty `upward`, and the test would pass.
  expect(files.length).toBeGreaterThan(0);
  expect(upward).toEqual([]);
});

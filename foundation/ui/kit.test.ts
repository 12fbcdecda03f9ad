/*
 * Compares the source text of the app's components with a style sheet, so that a Mantine component
 * can't be used without its styles.
 */
import { existsSync, readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';
import { expect, test } from 'vitest';

const sources: Record<string, string> = import.meta.glob(['/**/*.tsx', '!/node_modules/**', '!/build/**'], {
  query: '?raw',
  import: 'default',
  eager: true,
});
const kitStyles = dirname(createRequire(import.meta.url).resolve('@mantine/core/styles/Button.css'));

test('kit.css imports the styles of every Mantine component in use', () => {
  const imported = Object.values(sources)
    .flatMap((source) => [...source.matchAll(/import \{([^}]*)\} from '@mantine\/core'/g)])
    .flatMap(([, names = '']) => names.split(',').map((name) => name.trim()));
  // Names without a style sheet of their own, such as `type MantineTransition`, drop out here.
  const styled = [...new Set(imported)].filter((name) => existsSync(join(kitStyles, `${name}.css`)));
  const styleSheet = readFileSync(new URL('./kit.css', import.meta.url), 'utf8');

  // With an empty list, the next check would pass without testing anything.
  expect(styled).toContain('Button');
  expect(styled.filter((name) => !styleSheet.includes(`/${name}.layer.css`))).toEqual([]);
});

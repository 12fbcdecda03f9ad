import { readFileSync } from 'node:fs';
import { describe, expect, test } from 'vitest';
import { palette } from './theme';

const styleSheet = readFileSync(new URL('./colors.css', import.meta.url), 'utf8');

function declarations(selector: RegExp): Map<string, string> {
  const blocks = [...styleSheet.matchAll(/^([^\s{}][^{}]*)\{([^}]*)\}/gm)].filter(([, name = '']) =>
    selector.test(name),
  );
  return new Map(
    blocks.flatMap(([, , body = '']) =>
      [...body.matchAll(/--([\w-]+):\s*([^;]+);/g)].map(([, name = '', value = '']): [string, string] => [name, value]),
    ),
  );
}

const light = declarations(/:root/);
const dark = new Map([...light, ...declarations(/data-mantine-color-scheme=.dark/)]);

function resolve(colors: Map<string, string>, name: string): string | undefined {
  const value = colors.get(name);
  const reference = value?.match(/^var\(--([\w-]+)\)$/)?.[1];
  return reference ? resolve(colors, reference) : value;
}

const tokens = [...light.keys()].filter((name) => !name.includes('-'));

describe('colour tokens', () => {
  test('all of the palette and all tokens are there, and each leads to a value', () => {
    expect([...light.keys()].filter((name) => name.includes('-') && !name.startsWith('shadow-'))).toHaveLength(89);
    expect(tokens).toHaveLength(80);
    expect(tokens.filter((name) => !resolve(light, name) || !resolve(dark, name))).toEqual([]);
  });

  test.each([
    ['whiteToBlack', '#ffffff', '#1b1f2d'],
    ['blackToWhite', '#1b1f2d', '#ffffff'],
    ['brand500', '#71a598', '#71a598'],
    ['brandMainLight', palette.brand100, palette.brand750],
    ['buttonBgOceanGreen', '#3ba17126', '#3ba171a6'],
    ['neutralBoxShadow', '0 20px 70px rgba(0, 0, 0, 0.1)', 'none'],
  ])('%s is %s in light mode and %s in dark mode', (name, inLight, inDark) => {
    expect([resolve(light, name), resolve(dark, name)]).toEqual([inLight, inDark]);
  });
});

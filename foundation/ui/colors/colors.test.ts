/*
 * Checks the colours in the style sheets as text, without a browser. The custom properties are
 * parsed into one map per mode, with the dark values laid over the light ones, and references
 * between them are followed to a final value. The tests then compare these values with fixed ones
 * and with the script's palette, and compute the contrast of the focus ring.
 */
import { readFileSync } from 'node:fs';
import { describe, expect, test } from 'vitest';
import { palette } from './theme';

const read = (name: string) => readFileSync(new URL(name, import.meta.url), 'utf8');

/**
 * A selector must start in the first column, so indented rules are skipped. If a name is declared
 * twice, the later value wins.
 */
function declarations(selector: RegExp, styleSheet = read('./colors.css')): Map<string, string> {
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
/**
 * A name without a dark declaration keeps its light value.
 */
const dark = new Map([...light, ...declarations(/data-mantine-color-scheme=.dark/)]);

/**
 * Follows a value only if it is a single `var(--name)` and nothing else. An unknown name gives
 * undefined.
 */
function resolve(colors: Map<string, string>, name: string): string | undefined {
  const value = colors.get(name);
  const reference = value?.match(/^var\(--([\w-]+)\)$/)?.[1];
  return reference ? resolve(colors, reference) : value;
}

const tokens = [...light.keys()].filter((name) => !name.includes('-'));

describe('colour tokens', () => {
  test('the palette and the tokens are complete, and each token has a value in both modes', () => {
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

describe('the focus ring', () => {
  const kit = read('../kit.css');
  const modes = {
    light: new Map([...light, ...declarations(/(^|\n):root $/, kit)]),
    dark: new Map([...dark, ...declarations(/^:root\[data-mantine-color-scheme="dark"\] $/, kit)]),
  };

  function luminance(color = ''): number {
    // Reads the pairs of digits in '#rrggbb'. 'ff' gives a share of 1, and '00' gives 0.
    const [red = 0, green = 0, blue = 0] = [1, 3, 5].map((at) => {
      const share = Number.parseInt(color.slice(at, at + 2), 16) / 255;
      return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
    });
    return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
  }

  test.each(['light', 'dark'] as const)('has enough contrast with every surface in %s mode', (mode) => {
    const contrast = (surface: string) => {
      const [darker = 0, lighter = 0] = [surface, 'focusRing']
        .map((name) => luminance(resolve(modes[mode], name)))
        .sort((one, other) => one - other);
      // White on black gives 1.05 / 0.05 = 21, and two equal colours give 1.
      return (lighter + 0.05) / (darker + 0.05);
    };
    const surfaces = [
      'whiteToBlack',
      'bgDefault',
      'bgLight',
      'bgSelect',
      'bgSelectorModal',
      'bgPrompt',
      'brandMainLight',
    ];
    // The negated comparison also reports NaN, which results from a missing colour; `< 3` would
    // let it pass.
    expect(surfaces.filter((name) => !(contrast(name) >= 3))).toEqual([]);
  });
});

/*
 * Checks the text catalogues in the folders beside this file against the English ones. The folders
 * are read while the tests are being collected, and each folder gets its own group of tests.
 * Within a group, `textsWhere` hands each text to a check together with its English source and its
 * id, and the lists of exceptions name the texts that may differ.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { describe, expect, it } from 'vitest';

type Catalogue = Record<string, string>;

/**
 * Has to change whenever a file is added to `en` or removed from it. Other languages need no
 * number, because their files are compared with the English ones.
 */
const NAMESPACE_COUNT = 29;

/** Texts that say "nothing" on purpose, in every language. */
const EMPTY_TEXTS = ['plugin:default_no_plugin_description', 'response_volume:standard_msg'];

/** Placeholders that one language has beyond the English ones: the VK bot is offered in Russian only. */
const EXTRA_PLACEHOLDERS: Record<string, string[]> = {
  'ru/common:connect_premium_functionality': ['vkBotUrl'],
  'ru/common:subscription_can_be_used': ['vkBot'],
};

/** Texts that put their emphasis elsewhere than English does. */
const OWN_EMPHASIS = ['hi/profile:cancel_subscription_ended_success', 'ru/profile:lose_access_premium_features'];

function readLanguage(language: string): Map<string, Catalogue> {
  const folder = join(import.meta.dirname, language);
  return new Map(
    readdirSync(folder)
      .sort()
      .map((file) => [file.replace(/\.json$/, ''), JSON.parse(readFileSync(join(folder, file), 'utf8'))]),
  );
}

/**
 * Repeated names count once, so a translation may use a placeholder more often than English does:
 * `{{ name }}, {{name}}` gives `['name']`.
 */
function placeholdersOf(text: string): string[] {
  return [...new Set(Array.from(text.matchAll(/\{\{\s*(\w+)\s*\}\}/g), (match) => match[1] ?? ''))].sort();
}

/**
 * Keeps repeated tags but ignores their order and attributes: `<b>a</b>` gives `['</b', '<b']`.
 */
function tagsOf(text: string): string[] {
  return Array.from(text.matchAll(/<\/?\w+/g), (match) => match[0]).sort();
}

const languages = readdirSync(import.meta.dirname, { withFileTypes: true })
  .filter((entry) => entry.isDirectory())
  .map((entry) => entry.name);
const english = readLanguage('en');

it('Russian and English exist', () => {
  expect(languages).toEqual(expect.arrayContaining(['en', 'ru']));
  expect(english.size).toBe(NAMESPACE_COUNT);
});

describe.each(languages)('catalogues of "%s"', (language) => {
  const catalogues = readLanguage(language);

  /** Names every text for which `isWrong` holds, so that a failure lists them all. */
  function textsWhere(isWrong: (text: string, source: string, id: string) => boolean): string[] {
    return [...catalogues].flatMap(([namespace, texts]) =>
      Object.entries(texts)
        .filter(([key, text]) => isWrong(text, english.get(namespace)?.[key] ?? '', `${namespace}:${key}`))
        .map(([key]) => `${namespace}:${key}`),
    );
  }

  it('have the same files and keys as English', () => {
    // These are arrays, so the keys must also be in the same order as in English.
    const keysOf = (all: Map<string, Catalogue>) => [...all].map(([name, texts]) => [name, Object.keys(texts)]);
    expect(keysOf(catalogues)).toEqual(keysOf(english));
  });

  it('have no empty texts', () => {
    // The found ids are sorted, so `EMPTY_TEXTS` must stay sorted, too. A listed text that is no
    // longer empty also fails the test.
    expect(textsWhere((text) => text.trim() === '').sort()).toEqual(EMPTY_TEXTS);
  });

  it('have the same placeholders as English', () => {
    const wrong = textsWhere((text, source, id) => {
      // The extra placeholders are required, not merely allowed: the Russian text fails without
      // them.
      const expected = [...placeholdersOf(source), ...(EXTRA_PLACEHOLDERS[`${language}/${id}`] ?? [])].sort();
      return placeholdersOf(text).join() !== expected.join();
    });
    expect(wrong).toEqual([]);
  });

  it('have the same tags as English', () => {
    const wrong = textsWhere(
      (text, source, id) =>
        !OWN_EMPHASIS.includes(`${language}/${id}`) && tagsOf(text).join() !== tagsOf(source).join(),
    );
    expect(wrong).toEqual([]);
  });
});

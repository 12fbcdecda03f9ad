// Decides in the Arabic interface whether a text runs from right to left. An Arabic text often begins with a Latin
// name, so its first letter can't tell, which is all that browsers look at.
import { currentLanguage } from './language';

/** In characters. Only the beginning of a text decides, so that a long text that still grows takes no more time. */
const DECIDING_LENGTH = 2000;
/** Matches code, addresses and the commands of formulas, whose letters say nothing about the text around them. */
const NO_WORDS = /```[\s\S]*?(?:```|$)|`[^`\n]*`?|https?:\S+|\\[a-z]+/gi;
/** Matches letters of scripts that are written from right to left, such as Arabic and Hebrew. */
const RIGHT_TO_LEFT = /(?=\p{L})[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufeff]/gu;

const wordsOf = (text: string): string => text.slice(0, DECIDING_LENGTH).replace(NO_WORDS, '');
const count = (text: string, pattern: RegExp): number => text.match(pattern)?.length ?? 0;

/**
 * Returns the direction of a text for the attribute `dir`: from right to left if that is how a third of its letters are
 * written. Returns undefined if the interface isn't in Arabic. There, the first letter decides, so that a list of words
 * with their Arabic translations stays in order.
 */
export function textDirection(text: string): 'rtl' | 'ltr' | undefined {
  if (currentLanguage() !== 'ar') return undefined;
  const words = wordsOf(text);
  const fromRight = count(words, RIGHT_TO_LEFT);
  return fromRight > 0 && fromRight * 3 >= count(words, /\p{L}/gu) ? 'rtl' : 'ltr';
}

/** Returns whether the interface is in Arabic, and a text consists of words in other languages, as "How are you?". */
export function isForeignText(text: string): boolean {
  if (currentLanguage() !== 'ar') return false;
  const words = wordsOf(text);
  return /\p{L}/u.test(words) && count(words, RIGHT_TO_LEFT) === 0;
}

/**
 * Returns the direction of a text that can contain anything, such as a question with code in it. Its lines run from
 * right to left only if each of them does on its own. Otherwise, the first letter of each line decides.
 */
export function plainTextDirection(text: string): 'rtl' | undefined {
  if (textDirection(text) !== 'rtl') return undefined;
  const lines = text.slice(0, DECIDING_LENGTH).split('\n');
  return lines.every((line) => !/\p{L}/u.test(line) || textDirection(line) === 'rtl') ? 'rtl' : undefined;
}

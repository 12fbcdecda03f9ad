// Finds prepared answers by the words of a question. Each answer is a file in samples/.
import { readdirSync, readFileSync } from 'node:fs';
import { countMatchingBeginnings } from '../chat/categories';

const FOLDER = new URL('./samples/', import.meta.url);

/** The languages of the prepared answers. */
export type SampleLanguage = 'en' | 'ru';

/** An answer written in advance, which the demo service sends because it has no AI model. */
export interface Sample {
  name: string;
  language: SampleLanguage;
  /**
   * A question fits if one of its words begins with one of these. A sample without `words` is for questions that fit no
   * other sample.
   */
  words: string[];
  /** Suggestions for the next question. */
  questions: string[];
  text: string;
}

function listOf(head: string, field: string): string[] {
  const line = new RegExp(`^${field}:(.*)$`, 'm').exec(head)?.[1] ?? '';
  return line
    .split('|')
    .map((part) => part.trim())
    .filter(Boolean);
}

function readSample(file: string): Sample {
  const [name = '', language] = file.split('.');
  const [head = '', ...body] = readFileSync(new URL(file, FOLDER), 'utf8').split('\n---\n');
  return {
    name,
    language: language === 'ru' ? 'ru' : 'en',
    words: listOf(head, 'words'),
    questions: listOf(head, 'questions'),
    text: body.join('\n---\n').trim(),
  };
}

let samples: Sample[] | undefined;

/**
 * Returns up to three samples that fit a question, the best one first. If none fits, returns one general sample, and
 * `turn` decides which one.
 */
export function chooseSamples(question: string, language: SampleLanguage, turn: number): Sample[] {
  samples ??= readdirSync(FOLDER)
    .filter((file) => file.endsWith('.md'))
    .sort()
    .map(readSample);
  const known = samples.filter((sample) => sample.language === language);
  const matches = known
    .map((sample) => ({ sample, count: countMatchingBeginnings(question, sample.words) }))
    .filter(({ count }) => count > 0)
    .sort((a, b) => b.count - a.count);
  if (matches.length > 0) return matches.slice(0, 3).map(({ sample }) => sample);
  const general = known.filter(({ words }) => words.length === 0);
  return general.length > 0 ? [general[turn % general.length] as Sample] : [];
}

// Writes the answers of assistants, with their name, their instructions, and a matching sentence from their documents.
import type { AssistantRecord } from '../types';
import type { Answer } from './answers';

/** A document or web page that an assistant uses. */
export interface Knowledge {
  name: string;
  /** Missing for a web page, because the demo service doesn't open web pages. */
  text?: string;
}

const PHRASES = {
  en: {
    instructions: (name: string, text: string) => `${name} here. My instructions: “${text}”.`,
    found: (name: string) => `In **${name}** it says:`,
    notFound: (names: string) => `My documents (${names}) say nothing about that.`,
    unread: (names: string) => `I could not read ${names}: the local service opens no outside pages.`,
  },
  ru: {
    instructions: (name: string, text: string) => `На связи ${name}. Моя инструкция: «${text}».`,
    found: (name: string) => `В документе **${name}** сказано:`,
    notFound: (names: string) => `В моих документах (${names}) об этом ничего нет.`,
    unread: (names: string) => `Прочитать ${names} не получилось: локальный сервис не открывает внешние страницы.`,
  },
};

const LONGEST_INSTRUCTION = 200;
const SHORTEST_WORD = 4;
/** Only the first letters of words are compared, because word endings change with the grammar. */
const STEM_LENGTH = 5;

function stemsOf(text: string): Set<string> {
  const words = text.toLowerCase().match(/[\p{L}\d]+/gu) ?? [];
  return new Set(words.filter((word) => word.length >= SHORTEST_WORD).map((word) => word.slice(0, STEM_LENGTH)));
}

/** Returns the sentence that has the most words in common with the question. */
function findPassage(question: string, text: string): string | undefined {
  const asked = stemsOf(question);
  const sentences = text.split(/\n+|(?<=[.!?])\s+/).map((sentence) => {
    const count = [...stemsOf(sentence)].filter((stem) => asked.has(stem)).length;
    return { sentence: sentence.trim(), count };
  });
  return sentences.filter(({ count }) => count > 0).sort((a, b) => b.count - a.count)[0]?.sentence;
}

const namesOf = (sources: Knowledge[]) => sources.map(({ name }) => name).join(', ');

/**
 * Writes an assistant's answer from the assistant's instructions and documents. `prepared` is the answer that a chat
 * without an assistant would get. The answer contains the text of `prepared` only if the assistant has no documents or
 * web pages.
 */
export function writeAssistantAnswer(
  { name, instructions }: AssistantRecord,
  question: string,
  sources: Knowledge[],
  prepared: Answer,
): Answer {
  const phrases = PHRASES[/[а-яё]/i.test(question) ? 'ru' : 'en'];
  const documents = sources.filter(({ text }) => text !== undefined);
  const pages = sources.filter(({ text }) => text === undefined);
  const quotes = documents.flatMap(({ name, text = '' }) => {
    const passage = findPassage(question, text);
    return passage ? `${phrases.found(name)}\n\n> ${passage}` : [];
  });
  const rule = instructions.replace(/\s+/g, ' ').replace(/[.!?]$/, '');
  const parts = [
    phrases.instructions(name, rule.length > LONGEST_INSTRUCTION ? `${rule.slice(0, LONGEST_INSTRUCTION)}…` : rule),
    ...quotes,
    documents.length > 0 && quotes.length === 0 && phrases.notFound(namesOf(documents)),
    pages.length > 0 && phrases.unread(namesOf(pages)),
    sources.length === 0 && prepared.text,
  ];
  return { ...prepared, text: parts.filter(Boolean).join('\n\n') };
}

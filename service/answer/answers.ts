// Writes the answer to a question from prepared texts, because the demo service has no model.
import { isReasoningModel, SEARCH_MODEL_IDS } from '../model/modelTables';
import { chooseSamples, type Sample, type SampleLanguage } from './answerSamples';

/** An answer of the demo service, with its reasoning and with suggested questions. */
export interface Answer {
  text: string;
  model: string;
  reasoning: string;
  questions: string[];
}

/** The user's question, and what else decides how the demo service answers. */
export interface Question {
  text: string;
  model: string;
  /** The number of messages before this question. */
  turn: number;
  prompt?: string;
  links?: string[];
  withQuestions?: boolean;
}

const PHRASES = {
  en: {
    greeting: 'Hello! Good to see you.',
    openings: [
      (topic: string) => `You ask about “${topic}”. Here is what belongs to it.`,
      (topic: string) => `“${topic}”: let's take it step by step.`,
      (topic: string) => `A good question. On “${topic}” I would say this.`,
      (topic: string) => `Let's look at “${topic}” from the practical side.`,
    ],
    prompt: (prompt: string) => `Your prompt for this chat stays in force: “${prompt}”.`,
    links: (links: string) => `I could not read ${links}: the local service opens no outside pages.`,
    notice:
      'By the way: this is the local service, so the text above was prepared in advance and chosen by the words of your question. Try asking for a **table**, a **formula**, **sources**, or code in **Python**, **TypeScript**, **SQL**, **Bash** or **HTML**.',
    reasoning: (topic: string) => [
      `The user asks: “${topic}”. First I should settle what a useful answer looks like.`,
      'Most likely a working example is worth more than theory, so I start with the concrete part and explain it afterwards.',
      'What could go wrong? The question leaves some conditions open. I name my assumptions instead of asking back at once.',
      'The order is clear now: a short opening, the main part, and a hint on how to go on.',
    ],
  },
  ru: {
    greeting: 'Здравствуйте! Рад вас видеть.',
    openings: [
      (topic: string) => `Вы спрашиваете: «${topic}». Вот что к этому относится.`,
      (topic: string) => `«${topic}»: разберём по шагам.`,
      (topic: string) => `Хороший вопрос: «${topic}». Я бы сказал так.`,
      (topic: string) => `«${topic}»: посмотрим с практической стороны.`,
    ],
    prompt: (prompt: string) => `Помню про промпт этого чата: «${prompt}».`,
    links: (links: string) => `Прочитать ${links} не получилось: локальный сервис не открывает внешние страницы.`,
    notice:
      'Кстати: это локальный сервис, поэтому текст выше подготовлен заранее и выбран по словам вашего вопроса. Попросите **таблицу**, **формулу**, **источники** или код на **Python**, **TypeScript**, **SQL**, **Bash** или **HTML**.',
    reasoning: (topic: string) => [
      `Пользователь спрашивает: «${topic}». Сначала решу, каким должен быть полезный ответ.`,
      'Скорее всего, рабочий пример ценнее теории, поэтому начну с конкретного, а объяснения дам после.',
      'Где можно ошибиться? Часть условий не названа. Лучше сказать о своих допущениях, чем сразу задавать встречный вопрос.',
      'Порядок ясен: короткое вступление, основная часть и подсказка, как продолжить.',
    ],
  },
};

const LONGEST_TOPIC = 90;
const GREETING =
  /^\s*(hi|hello|hey|good (morning|day|evening)|привет|здравствуй(те)?|добрый (день|вечер)|доброе утро)(?!\p{L})[\s,.!]*/iu;
/** Words that are removed to find a question's topic: "Show me a table" is about a table. */
const REQUEST =
  /^((please|can you|could you) )*(show|give|write|make|tell|explain)( me| us)?( about)? |^(пожалуйста,? )?(покажи|напиши|сделай|дай|расскажи|объясни)(те)?( мне)?( о| об| про)? /i;

function topicOf(text: string): string {
  const plain = text
    .replace(/https?:\/\/\S+/g, '')
    .replace(/[`*#|$[\]]/g, '')
    .replace(/\s+/g, ' ');
  const line = plain.replace(GREETING, '').trim().replace(REQUEST, '');
  const short = line.length > LONGEST_TOPIC ? `${line.slice(0, LONGEST_TOPIC).replace(/\s\S*$/, '')}…` : line;
  return short.replace(/[.?!,;:]+$/, '');
}

const ASKS_FOR_SOURCES = /source|citation|cite|источник|цитат|ссылк/i;

/** Sites whose search finds something on any topic. */
const LIBRARIES = ['wikipedia', 'wikibooks', 'wikiversity', 'wiktionary'];

/** Adds markers such as [1] to the first long paragraphs, and returns the list of sources for the answer's end. */
function cite(text: string, topic: string, language: SampleLanguage): { text: string; sources: string } {
  const sources: string[] = [];
  const parts = text.split(/(```[\s\S]*?```)/).map((part, index) => {
    if (index % 2 === 1) return part;
    return part.replace(/^(?:- |\*\*)?\p{L}[^|\n]{60,}[.!]$/gmu, (paragraph) => {
      const library = LIBRARIES[sources.length];
      if (!library) return paragraph;
      sources.push(`https://${language}.${library}.org/w/index.php?search=${encodeURIComponent(topic)}`);
      return `${paragraph.slice(0, -1)} [${sources.length}]${paragraph.slice(-1)}`;
    });
  });
  return { text: parts.join(''), sources: sources.join('\n') };
}

/**
 * Returns up to three suggested questions: first the first question of each sample, then the second ones, and so on.
 */
function nextQuestions(samples: Sample[]): string[] {
  return [0, 1, 2].flatMap((place) => samples.flatMap(({ questions }) => questions[place] ?? [])).slice(0, 3);
}

function hostOf(link: string): string {
  return URL.canParse(link) ? new URL(link).hostname : link;
}

/** Returns an answer that fits the question, made from prepared texts. */
export function writeAnswer({ text, model, turn, prompt, links = [], withQuestions }: Question): Answer {
  const language: SampleLanguage = /[а-яё]/i.test(text) ? 'ru' : 'en';
  const phrases = PHRASES[language];
  const topic = topicOf(text);
  const samples = chooseSamples(text, language, turn);
  const prepared = samples.map((sample) => sample.text).join('\n\n');
  const isCited = SEARCH_MODEL_IDS.has(model) || ASKS_FOR_SOURCES.test(text);
  const main = isCited ? cite(prepared, topic, language) : { text: prepared, sources: '' };
  const opening = phrases.openings[(turn + topic.length) % phrases.openings.length];

  const parts = [
    GREETING.test(text) && phrases.greeting,
    topic && opening?.(topic),
    prompt && phrases.prompt(topicOf(prompt)),
    links.length > 0 && phrases.links(links.map((link) => hostOf(link)).join(', ')),
    main.text,
    turn === 0 && phrases.notice,
    main.sources,
  ];
  return {
    text: parts.filter(Boolean).join('\n\n'),
    model,
    reasoning: isReasoningModel(model) ? phrases.reasoning(topic).join('\n\n') : '',
    questions: withQuestions ? nextQuestions(samples) : [],
  };
}

// The saved prompts that the service offers to all users.
import type { PromptRecord } from '../types';

/**
 * All three parts are strings, so the compiler doesn't notice if two of them change places. The
 * order counts, because `COMMON_PROMPTS` reads the parts by position: the Russian text becomes
 * `text` and the English one `textEn`.
 */
type Row = [category: string, ru: string, en: string];

/**
 * The position of a row decides its id: the first row gets 1, and the food row, which is eighth,
 * gets 8. Chats and folders keep such ids in `promtId`, so a row that is inserted, moved or
 * removed in the middle would give every later prompt another id, and a stored id would then lead
 * to a different text. A new row at the end leaves the existing ids as they are. Rows of one
 * category don't have to stand together for the lookup to work.
 */
const ROWS: Row[] = [
  [
    'common',
    'Отвечай коротко: сначала вывод, затем не больше трёх причин.',
    'Answer briefly: the conclusion first, then at most three reasons.',
  ],
  [
    'common',
    'Прежде чем ответить, задай мне уточняющие вопросы, если условий не хватает.',
    'If something is missing in my question, ask me about it before you answer.',
  ],
  [
    'job',
    'Ты опытный редактор деловых писем. Делай текст вежливым, ясным и вдвое короче.',
    'You edit business letters. Make each text polite, clear and half as long.',
  ],
  [
    'job',
    'Проведи со мной собеседование: по одному вопросу, после ответа — короткая оценка.',
    'Hold a job interview with me: one question at a time, a short verdict after each answer.',
  ],
  [
    'coding',
    'Ты внимательный рецензент кода. Указывай на ошибки, крайние случаи и более простые решения.',
    'You review code with care. Point out faults, edge cases and simpler ways.',
  ],
  [
    'coding',
    'Объясняй код построчно, так, чтобы понял начинающий.',
    'Explain code line by line, so that a beginner can follow.',
  ],
  [
    'content',
    'Предлагай пять заголовков к каждой теме: от строгого до игривого.',
    'Give five headlines for each topic, from sober to playful.',
  ],
  [
    'food',
    'Составляй блюда из перечисленных продуктов, с граммами и временем.',
    'Make dishes out of the things I list, with amounts and times.',
  ],
  [
    'foreign_languages',
    'Исправляй мои ошибки в английском и объясняй каждую одним предложением.',
    'Correct my English and explain each mistake in one sentence.',
  ],
  [
    'art',
    'Смотри на замысел глазами художника: композиция, цвет, свет.',
    'Look at every idea as a painter would: composition, colour, light.',
  ],
  [
    'education',
    'Будь терпеливым учителем: объяснение, пример, затем задача для меня.',
    'Be a patient teacher: an explanation, an example, then an exercise for me.',
  ],
  [
    'sport',
    'Ты тренер. Составляй занятия без снарядов не длиннее получаса.',
    'You are a coach. Plan workouts without equipment, half an hour at most.',
  ],
  [
    'travel',
    'Планируй поездки по дням, с запасом времени и вариантом на случай дождя.',
    'Plan trips day by day, with time to spare and an idea for rainy weather.',
  ],
  [
    'health',
    'Объясняй медицинские слова простым языком и говори, когда нужен врач.',
    'Explain medical words plainly, and say when a doctor should be seen.',
  ],
  [
    'game',
    'Веди текстовую игру: опиши место, дай три действия и жди моего выбора.',
    'Lead a text adventure: describe the place, offer three actions, wait for my choice.',
  ],
  ['humor', 'Отвечай с доброй иронией, но по делу.', 'Answer with gentle irony, yet to the point.'],
  [
    'psychology',
    'Слушай и задавай вопросы, которые помогают разобраться в себе. Не ставь диагнозов.',
    'Listen, and ask questions that help me see clearly. Make no diagnoses.',
  ],
  [
    'science',
    'Отделяй доказанное от предположений и говори, насколько ты уверен.',
    'Keep what is proven apart from what is assumed, and say how sure you are.',
  ],
];

/** The prompts that the service offers to all users. */
export const COMMON_PROMPTS: PromptRecord[] = ROWS.map(([category, text, textEn], index) => ({
  id: index + 1,
  text,
  textEn,
  isCommon: true,
  category,
}));

/** Returns the prompt with this id, if it is one that the service offers to all users. */
export function findCommonPrompt(id: number): PromptRecord | undefined {
  // Ids are positions plus one, so the lookup needs no search: id 1 reads index 0 and id 18 reads
  // the last row. Id 0, a negative id, a fraction or an id past the end reads an index that
  // doesn't exist and gives undefined, not an error. The result is the shared object from the list
  // and not a copy, so a change to it would show up for all users.
  return COMMON_PROMPTS[id - 1];
}

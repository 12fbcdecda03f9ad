// Finds the category of a text by its words.
const WORDS: Record<string, string[]> = {
  coding: [
    'code',
    'python',
    'typescript',
    'javascript',
    'sql',
    'bash',
    'html',
    'css',
    'function',
    'script',
    'bug',
    'код',
    'питон',
    'скрипт',
    'программ',
    'функци',
    'ошибк',
  ],
  education: ['learn', 'exam', 'homework', 'lesson', 'school', 'учи', 'урок', 'экзамен', 'школ', 'объясни'],
  science: [
    'formula',
    'equation',
    'physics',
    'chemi',
    'biolog',
    'math',
    'integral',
    'theorem',
    'формул',
    'уравнен',
    'физик',
    'хими',
    'биолог',
    'математ',
    'интеграл',
    'теорем',
  ],
  tech: ['phone', 'laptop', 'computer', 'robot', 'battery', 'телефон', 'ноутбук', 'компьютер', 'робот', 'батаре'],
  food: [
    'recipe',
    'cook',
    'dinner',
    'breakfast',
    'lunch',
    'coffee',
    'рецепт',
    'готов',
    'ужин',
    'завтрак',
    'обед',
    'кофе',
  ],
  sport: ['workout', 'training', 'run', 'football', 'yoga', 'тренировк', 'бег', 'футбол', 'йог'],
  health: ['sleep', 'doctor', 'pain', 'vitamin', 'health', 'сон', 'врач', 'болит', 'витамин', 'здоров'],
  psychology: ['anxiety', 'stress', 'habit', 'motivation', 'тревог', 'стресс', 'привычк', 'мотивац'],
  music: ['music', 'song', 'guitar', 'piano', 'музык', 'песн', 'гитар', 'пианино'],
  art: ['paint', 'museum', 'poem', 'colour', 'color', 'картин', 'музе', 'стих', 'живопис'],
  humor: ['joke', 'funny', 'pun', 'шутк', 'анекдот', 'смешн'],
  game: ['game', 'chess', 'quest', 'игр', 'шахмат', 'квест'],
  travel: ['travel', 'trip', 'route', 'hotel', 'flight', 'путешеств', 'поездк', 'маршрут', 'отел', 'билет'],
  script: ['screenplay', 'scene', 'dialogue', 'сценари', 'сцен', 'диалог'],
  business: [
    'business',
    'letter',
    'client',
    'sales',
    'meeting',
    'budget',
    'resume',
    'бизнес',
    'письм',
    'клиент',
    'продаж',
    'встреч',
    'бюджет',
    'резюме',
  ],
  foreign_languages: [
    'translate',
    'english',
    'german',
    'spanish',
    'grammar',
    'перевод',
    'перевед',
    'английск',
    'немецк',
    'испанск',
    'грамматик',
  ],
};

/** Counts how many of `beginnings` are the start of a word in the text. */
export function countMatchingBeginnings(text: string, beginnings: readonly string[]): number {
  // Splits at everything except letters and digits of any script, so Russian words work too. A
  // text without words gives an empty list and a count of 0. Only the text is put in lower case,
  // so `beginnings` must already be.
  const words = text.toLowerCase().match(/[\p{L}\d]+/gu) ?? [];
  // Counts beginnings, not words: "code, code" counts once for `code`. A match must be at the
  // start of a word, so `run` fits "running" but not "prune", and "JavaScript" counts for
  // `javascript` but not for `script`.
  return beginnings.filter((beginning) => words.some((word) => word.startsWith(beginning))).length;
}

/** Returns the chat category that fits a text best, or "common" if none fits. */
export function findCategory(text: string): string {
  let best = 'common';
  // Starting at 0 means that a category needs at least one match to replace "common".
  let most = 0;
  for (const [category, beginnings] of Object.entries(WORDS)) {
    const count = countMatchingBeginnings(text, beginnings);
    // A tie keeps the earlier category, so the order of `WORDS` matters. "Python lesson" matches
    // once in both `coding` and `education`, and gives `coding`. "Cook dinner after training" has
    // two matches for `food` and one for `sport`, so `food` stays.
    if (count > most) [best, most] = [category, count];
  }
  return best;
}

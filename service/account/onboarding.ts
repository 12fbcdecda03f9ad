// The questions for new users, and their options. The client translates an option's key into a short name, such as "Fix
// mistakes".
import { Hono } from 'hono';
import { z } from 'zod';
import { languageOf } from '../language';
import { readBody } from '../request';
import type { ServiceEnv, ServiceState } from '../state';
import { requireSession } from './sessions';

type Text = [en: string, ru: string];

/**
 * The key of an option is what the client translates and also the name of its icon file, so with
 * `hasIcons` each option needs an icon under that name.
 */
interface Choice {
  question: Text;
  options: [key: string, description: Text][];
  hasIcons: boolean;
}

/**
 * The keys of this record are also the names under which the answers are saved in the user's
 * settings. Renaming one here would leave earlier answers under the old name.
 */
const CHOICES: Record<string, Choice> = {
  onboardingGoals: {
    question: ['What will you use Tavrin for?', 'Для чего вам Tavrin?'],
    options: [
      ['work', ['Work tasks and documents', 'Рабочие задачи и документы']],
      ['study', ['Study and research', 'Учёба и исследования']],
      ['texts', ['Writing and editing texts', 'Написание и правка текстов']],
      ['finance', ['Money and calculations', 'Финансы и расчёты']],
      ['creative', ['Ideas, pictures and videos', 'Идеи, картинки и видео']],
      ['fix_mistakes', ['Finding and fixing mistakes', 'Поиск и исправление ошибок']],
      ['quick_answers', ['Quick answers to everyday questions', 'Быстрые ответы на повседневные вопросы']],
    ],
    hasIcons: false,
  },
  onboardingExperience: {
    question: ['How well do you know AI models?', 'Насколько хорошо вы знакомы с нейросетями?'],
    options: [
      ['beginner', ['I am just starting', 'Только начинаю']],
      ['user', ['I use them now and then', 'Пользуюсь время от времени']],
      ['expert', ['I work with them every day', 'Работаю с ними каждый день']],
    ],
    hasIcons: true,
  },
  onboardingResponseLength: {
    question: ['How long should answers be?', 'Какой длины должны быть ответы?'],
    options: [
      ['short', ['Short: only the point', 'Коротко: только суть']],
      ['basic', ['Medium: the point with an explanation', 'Средне: суть и пояснение']],
      ['detailed', ['Detailed: with examples and reasons', 'Подробно: с примерами и доводами']],
    ],
    hasIcons: true,
  },
  onboardingStyle: {
    question: ['Which tone do you like?', 'Какой тон вам по душе?'],
    options: [
      ['friendly', ['Friendly, like a good colleague', 'Дружелюбный, как у хорошего коллеги']],
      ['neutral', ['Neutral and even', 'Нейтральный и ровный']],
      ['strictly', ['Strict and to the point', 'Строгий и по делу']],
      ['mentor', ['A mentor who explains', 'Наставник, который объясняет']],
      ['humor', ['With humour', 'С юмором']],
    ],
    hasIcons: true,
  },
};

/**
 * Questions with a free text as the answer. They share their names with `CHOICES` in one response
 * and one set of settings, so no key may appear in both.
 */
const TEXTS: Record<string, Text> = {
  onboardingAboutUser: [
    'Tell us about yourself.\nWhat do you do, and what should answers take into account?',
    'Расскажите о себе.\nЧем вы занимаетесь и что учитывать в ответах?',
  ],
  onboardingCustomInstructions: [
    'Are there rules that every answer should follow?\nFor example: begin with the conclusion.',
    'Есть ли правила для каждого ответа?\nНапример: начинать с вывода.',
  ],
};

/**
 * Sent to the client as `maxLength` and also enforced when the answer arrives, so both sides
 * agree: 1500 characters pass, 1501 are refused.
 */
const LONGEST_TEXT = 1500;

/**
 * One schema serves all questions: a single string for a text or one option, or a list of up to 20
 * strings for several options.
 */
const answerValue = z.union([z.string().max(LONGEST_TEXT), z.array(z.string()).max(20)]);

/** Returns the routes that send the questions for new users and receive the answers. */
export function onboardingRoutes(state: ServiceState) {
  const signedIn = requireSession(state);
  const routes = new Hono<ServiceEnv>();

  routes.get('/onboarding', signedIn, (c) => {
    // Chooses the language for each request, so the same user can get the questions in another
    // language next time.
    const say = ([en, ru]: Text) => (languageOf(c) === 'ru' ? ru : en);
    // Builds pairs of key and question, which `Object.fromEntries` turns back into an object
    // below. Spreading `hasIcons && …` adds nothing if it is false, so those options have no
    // `icon` field at all. For the option `beginner`, the icon's address is
    // `/api/icons/onboarding/beginner.svg`.
    const choices = Object.entries(CHOICES).map(([answerKey, { question, options, hasIcons }]) => [
      answerKey,
      {
        question: say(question),
        options: options.map(([key, description]) => ({
          key,
          description: say(description),
          ...(hasIcons && { icon: { light: `/api/icons/onboarding/${key}.svg` } }),
        })),
      },
    ]);
    // These entries have `maxLength` in place of `options`, which is how a text question differs
    // from a choice in the response.
    const texts = Object.entries(TEXTS).map(([answerKey, question]) => [
      answerKey,
      { question: say(question), maxLength: LONGEST_TEXT },
    ]);
    return c.json(Object.fromEntries([...choices, ...texts]));
  });

  routes.post('/onboarding', signedIn, async (c) => {
    // Each key may be missing, so the client can send the answers one by one or all together. A
    // key that belongs to no question makes the body invalid. This matters because the answers are
    // copied into the settings as they are.
    const answers = await readBody(
      c,
      z.partialRecord(z.enum([...Object.keys(CHOICES), ...Object.keys(TEXTS)]), answerValue),
    );
    // Overwrites only the settings that were sent. Earlier answers and all other settings stay.
    Object.assign(c.var.account.user.settings, answers);
    return c.json({});
  });

  return routes;
}

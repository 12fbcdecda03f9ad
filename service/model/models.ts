// The routes for the lists of models. Most lists contain the cost of each model. Some also contain the plans that
// include it.
import { type Context, Hono } from 'hono';
import { languageOf, productText, requestsText, secondsText } from '../language';
import type { ServiceEnv } from '../state';
import { makerIcon } from './icons';
import {
  ASSISTANT_MODEL_IDS,
  type Cost,
  IMAGE_MODELS,
  lowestCost,
  type ModelFacts,
  OWN_DESCRIPTIONS,
  plansWithModel,
  REALTIME_MODELS,
  SEARCH_MODEL_IDS,
  TEXT_MODELS,
  VIDEO_MODELS,
} from './modelTables';

/**
 * The limit is inclusive and is compared with the lowest cost. Claude Opus 4.5 at 25 requests gets
 * the warning flag in `groupedModel`, and ChatGPT 4 at 20 doesn't.
 */
const EXPENSIVE_COST = 25;
/**
 * Also inclusive. `textModelInfo` and `classSection` share it, so that both lists draw the line
 * between basic and advanced at the same cost: 2 requests is basic, 3 is advanced.
 */
const BASIC_COST = 2;

/**
 * The service's own texts come first, with Russian at index 1 and English for every other
 * language. A key that is missing there is looked up in the product's texts.
 */
function describe({ description }: ModelFacts, language: string): string {
  const own = OWN_DESCRIPTIONS[description];
  if (own) return own[language === 'ru' ? 1 : 0];
  return productText(language, 'chat_models', description);
}

/**
 * A model without marks would end in a space if the title weren't trimmed.
 */
function titleOf({ name, marks }: ModelFacts): string {
  return `${name} ${marks}`.trim();
}

/**
 * The result is an array even for a single price, so the client reads pictures and films alike. A
 * film has an entry for each duration: { 4: 170, 8: 340, 12: 510 } gives three, in ascending
 * order, because JavaScript lists integer keys that way.
 */
function pricesOf(cost: Cost, language: string) {
  if (typeof cost === 'number') return [{ count: requestsText(language, cost), countNumber: cost }];
  return Object.entries(cost).map(([seconds, count]) => ({
    count: requestsText(language, count),
    countNumber: count,
    duration: secondsText(language, Number(seconds)),
  }));
}

/**
 * `price` lists every duration, but `plans` depends on the cheapest one. A film that costs 60
 * requests for 5 seconds and 120 for 10 therefore counts as part of the standard plan, whose limit
 * is 100.
 */
function modelInfo(facts: ModelFacts, language: string) {
  return {
    model: facts.id,
    title: titleOf(facts),
    developerCompany: facts.maker,
    isNew: facts.marks.includes('🆕'),
    intelligence: facts.intelligence,
    price: pricesOf(facts.cost, language),
    description: describe(facts, language),
    plans: plansWithModel(facts),
    icon: makerIcon(facts.maker),
  };
}

function textModelInfo(facts: ModelFacts, language: string) {
  return {
    ...modelInfo(facts, language),
    isInternetAccess: SEARCH_MODEL_IDS.has(facts.id),
    isBasic: lowestCost(facts) <= BASIC_COST,
  };
}

function assistantModelInfo(facts: ModelFacts, language: string) {
  const { model, title, intelligence, developerCompany, isNew, isInternetAccess, price } = textModelInfo(
    facts,
    language,
  );
  // Keeps only the formatted text of each price and drops `countNumber`.
  const counts = price.map(({ count }) => ({ count }));
  return { model, title, intelligence, developerCompany, isNew, isInternetAccess, price: counts };
}

/**
 * `toInfo` doesn't have to pass on `isCurrent`, so the filter reads it from `models` at the same
 * index. This works only while `all` has the same length and order as `models`.
 */
function listOf<T>(models: ModelFacts[], toInfo: (facts: ModelFacts, language: string) => T, language: string) {
  const all = models.map((facts) => toInfo(facts, language));
  return { actual: all.filter((_, index) => models[index]?.isCurrent), all };
}

function groupedModel(facts: ModelFacts, language: string) {
  const cost = lowestCost(facts);
  return {
    model: facts.id,
    title: titleOf(facts),
    titleWithoutIcon: facts.name,
    description: describe(facts, language),
    price: `${productText(language, 'common', 'price')}: ${requestsText(language, cost)}`,
    icon: makerIcon(facts.maker),
    intelligence: facts.intelligence,
    isNeedExpensiveAttention: cost >= EXPENSIVE_COST,
  };
}

const MAKER_SECTIONS = ['OpenAI', 'Anthropic', 'Google'];

function makerSection({ maker }: ModelFacts): string {
  return MAKER_SECTIONS.includes(maker) ? maker : 'Others';
}

/**
 * The search test must come first. GPT-4o Search costs 8 requests and would otherwise land among
 * the advanced models.
 */
function classSection(facts: ModelFacts): string {
  if (SEARCH_MODEL_IDS.has(facts.id)) return 'internetModel';
  return lowestCost(facts) <= BASIC_COST ? 'basicModel' : 'advancedModel';
}

/**
 * Returns the text models in groups. Leaves out no model, because the client looks up in this list each model's name,
 * and whether the model is expensive.
 */
function modelsGroup(c: Context, isSorted: boolean) {
  const language = languageOf(c);
  // These names must cover each value that `sectionOf` can return. A model whose section is
  // missing here would silently drop out of the response.
  const sections = isSorted ? ['basicModel', 'advancedModel', 'internetModel'] : [...MAKER_SECTIONS, 'Others'];
  const sectionOf = isSorted ? classSection : makerSection;
  return Object.fromEntries(
    sections.map((section) => [
      section,
      {
        icon: makerIcon(isSorted ? 'Others' : section),
        models: TEXT_MODELS.filter((facts) => sectionOf(facts) === section).map((facts) =>
          groupedModel(facts, language),
        ),
      },
    ]),
  );
}

/** Returns the routes that send the lists of models. */
export function modelRoutes() {
  // `listOf` puts only current models into `actual`, and the table marks gpt-4o-mini as not
  // current. The copies override that for assistants and leave `TEXT_MODELS` as it is.
  const assistantModels = TEXT_MODELS.filter(({ id }) => ASSISTANT_MODEL_IDS.includes(id)).map((facts) => ({
    ...facts,
    isCurrent: true,
  }));
  return new Hono<ServiceEnv>()
    .get('/models', (c) => c.json({ modelsGroup: modelsGroup(c, c.req.query('isSortedModels') === 'true') }))
    .get('/models/v2', (c) => c.json({ models: listOf(TEXT_MODELS, textModelInfo, languageOf(c)) }))
    .get('/models-image', (c) => c.json({ modelsImage: listOf(IMAGE_MODELS, modelInfo, languageOf(c)) }))
    .get('/models-video', (c) => c.json({ modelsVideo: listOf(VIDEO_MODELS, modelInfo, languageOf(c)) }))
    .get('/models-assistant', (c) =>
      c.json({ assistantModels: listOf(assistantModels, assistantModelInfo, languageOf(c)) }),
    )
    .get('/models-realtime', (c) => c.json({ realtimeModels: { actual: REALTIME_MODELS, all: REALTIME_MODELS } }));
}

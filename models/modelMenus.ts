// The two short menus with fixed models, for assistants and for voice calls.
import type { TextKey } from '~/foundation/format/translate';
import { translate } from '~/foundation/shell/language';
import type { ModelKind } from './modelIds';
import { getModelLongName } from './modelNames';

/** A model in one of the short menus. */
export interface ModelMenuItem {
  model: string;
  title: string;
  description: string;
  isActive: boolean;
}

const DESCRIPTIONS = {
  assistant: {
    'gpt-4o': 'chat_models:gpt_4o_description',
    'gpt-4o-mini': 'chat_models:gpt_4o_mini_description',
    'gpt-4.1': 'chat_models:gpt_4_1_description',
    'gpt-4.1-mini': 'chat_models:gpt_4_1_mini_description',
  },
  realtime: {
    'gpt-4o-realtime': 'chat_models:gpt_4o_realtime_description',
    'gpt-4o-mini-realtime': 'chat_models:gpt_4o_mini_realtime_description',
  },
} satisfies Partial<Record<ModelKind, Record<string, TextKey>>>;

/**
 * Returns whether an assistant can change to the model. The older 4o models aren't offered to assistants that already
 * use another model of this menu.
 */
const isOffered = (model: string, active: string) =>
  !model.startsWith('gpt-4o') || model === active || !Object.hasOwn(DESCRIPTIONS.assistant, active);

function menuOf(kind: keyof typeof DESCRIPTIONS, active: string): ModelMenuItem[] {
  return Object.entries(DESCRIPTIONS[kind]).map(([model, description]) => ({
    model,
    title: getModelLongName(model, kind) ?? model,
    description: translate(description),
    isActive: model === active,
  }));
}

/** Returns the models that an assistant can use. `active` is the id of the selected model. */
export const assistantMenu = (active: string): ModelMenuItem[] =>
  menuOf('assistant', active).filter(({ model }) => isOffered(model, active));

/** Returns the models for voice calls. `active` is the id of the selected model. */
export const realtimeMenu = (active: string): ModelMenuItem[] => menuOf('realtime', active);

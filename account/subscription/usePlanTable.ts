// The content of the plan table: a column for each plan, and sections of rows that tell what each plan includes.

import { useDeferredValue, useMemo } from 'react';
import type { ModelInfo, PeriodKey, PlanKey, WebPrices } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import type { KeyWithin, TextKey } from '~/foundation/format/translate';
import { translate as t } from '~/foundation/shell/language';
import type { ModelKind } from '~/models/modelIds';
import { type ModelsState, useModels } from '~/models/modelsStore';
import { getPlanButtons } from '~/plans/planButtons';
import type { PlanHolder, SubscriptionType } from '~/plans/plans';
import { formatLimit, type PlanTableRow, planTable } from '~/plans/planTables';
import { formatMonthlyPrice, usePrice } from '~/plans/usePrice';
import { orderOf } from './purchaseRules';

/** A plan in the plan table: its name, description and price. */
export interface PlanColumn {
  key: SubscriptionType;
  name: string;
  description: string;
  /** The plan to buy. Missing for the free plan, which nobody can buy. */
  label?: PlanKey;
  /**
   * The price per month if the user pays for the chosen period, and the price per month without the period's discount.
   */
  price?: { current: string; full?: string };
  isDisabled?: boolean;
}

/** A row of the plan table: a feature, platform or model, and what each plan includes of it. */
export interface PlanFeatureRow {
  id: string;
  name: string;
  /** True and false are shown as icons. */
  plans: Partial<Record<SubscriptionType, boolean | string>>;
  tooltip?: string;
  link?: string;
  /** The address of a picture. */
  icon?: string;
  /** Set in the rows of models, which show the model's icon and rating. */
  model?: { id: string; kind: ModelKind; intelligence: number };
}

/** A group of rows of the plan table, with a title. */
export interface PlanFeatureSection {
  title: string;
  tooltip?: string;
  items: PlanFeatureRow[];
}

const PLANS = Object.keys(planTable) as SubscriptionType[];

type Feature = KeyWithin<'features_for_price'>;

const perPlan = (read: (plan: PlanTableRow) => boolean | string): PlanFeatureRow['plans'] =>
  Object.fromEntries(PLANS.map((plan) => [plan, read(planTable[plan])]));

function featureRow(id: Feature, read: (plan: PlanTableRow) => boolean | string, value?: number): PlanFeatureRow {
  return { id, name: t(`features_for_price:${id}`, value === undefined ? {} : { value }), plans: perPlan(read) };
}

const listFeatures = (): PlanFeatureRow[] => [
  featureRow('requests_per_month', ({ requests }) => formatLimit(requests)),
  featureRow('max_message_length', ({ contextLength }) => formatLimit(contextLength)),
  featureRow('voice_assistant', ({ hasVoiceAssistant }) => hasVoiceAssistant),
  featureRow('recognize_photo', ({ hasPhotoRecognition }) => hasPhotoRecognition),
  featureRow('problem_solving', ({ hasTaskSolving }) => hasTaskSolving),
  featureRow(
    'connect_to_accounts',
    ({ connectedAccounts }) => connectedAccounts > 0,
    planTable.business.connectedAccounts,
  ),
];

function listPlatforms(): PlanFeatureRow[] {
  const platform = (textKey: TextKey, icon: string, link: string): PlanFeatureRow => ({
    id: textKey,
    name: t(textKey),
    icon,
    link,
    plans: perPlan(() => true),
  });
  const { SITE_URL, TELEGRAM_BOT_URL, EXTENSION_STORE_URL, VK_COMMUNITY_URL, IS_INTERNATIONAL } = appConfig;
  const platforms = [
    platform('common:site', '/logo.svg', SITE_URL),
    platform('features_for_price:telegram_bot', '/telegram.svg', TELEGRAM_BOT_URL),
    platform('features_for_price:extension', '/chrome-vector.svg', EXTENSION_STORE_URL),
  ];
  if (!IS_INTERNATIONAL) platforms.push(platform('features_for_price:vk_bot', '/vk.svg', VK_COMMUNITY_URL));
  return platforms.filter(({ link }) => link);
}

const modelRow = (kind: ModelKind, { model, title, description, plans, intelligence }: ModelInfo): PlanFeatureRow => ({
  id: model,
  name: title,
  tooltip: description,
  plans: plans ?? {},
  model: { id: model, kind, intelligence },
});

function listModels(lists: NonNullable<ModelsState['lists']>): PlanFeatureSection[] {
  const section = (title: Feature, kind: ModelKind, models: ModelInfo[]) => ({
    title: t(`features_for_price:${title}`),
    items: models.map((info) => modelRow(kind, info)),
  });
  const { chat, image, video } = lists;
  return [
    section(
      'text_models',
      'chat',
      chat.all.filter(({ isInternetAccess }) => !isInternetAccess),
    ),
    section(
      'internet_models',
      'chat',
      chat.all.filter(({ isInternetAccess }) => isInternetAccess),
    ),
    section('image_models', 'image', image.all),
    section('video_models', 'video', video.all),
  ].filter(({ items }) => items.length > 0);
}

/** Returns the rows of the plan table in sections: features, platforms and, once they are loaded, models. */
export const buildPlanFeatureSections = (lists: ModelsState['lists'] | null): PlanFeatureSection[] => [
  { title: t('features_for_price:features'), items: listFeatures() },
  {
    title: t('features_for_price:platforms'),
    tooltip: t('features_for_price:subscription_available_all_platforms'),
    items: listPlatforms(),
  },
  ...(lists ? listModels(lists) : []),
];

function priceOf(webPrices: WebPrices | null, plan: PlanKey, period: string): PlanColumn['price'] {
  const full = formatMonthlyPrice(webPrices, plan, 'short');
  const current = formatMonthlyPrice(webPrices, plan, period);
  if (!full || !current) return undefined;
  return period === 'short' ? { current } : { current, full };
}

/**
 * Returns the plans, and the sections that tell what each plan includes. The prices are per month, and depend on the
 * `period` for which the user pays. For a user with Pro, Business has the price for the period of the Pro plan, because
 * an upgrade keeps it.
 */
export function usePlanTable(user: PlanHolder, isGift: boolean, period: PeriodKey) {
  const { webPrices } = usePrice();
  const { lists } = useModels();
  // The prices appear before the rows of the models, because drawing about a hundred models takes time.
  const shownLists = useDeferredValue(lists ?? null, null);
  const sections = useMemo(() => buildPlanFeatureSections(shownLists), [shownLists]);
  const plans: PlanColumn[] = [
    { key: 'free', name: t(planTable.free.label), description: t('features_for_price:description_free') },
    ...getPlanButtons(user, isGift).map(({ type, label, isDisabled }) => {
      const order = orderOf(user, isGift, type, period);
      return {
        key: type,
        name: t(label),
        description: t(`features_for_price:description_${type}`),
        label: type,
        price: priceOf(webPrices, type, typeof order === 'object' ? order.period : period),
        isDisabled,
      };
    }),
  ];
  return { plans, sections };
}

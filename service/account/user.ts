// The routes for the signed-in user's record, and for changes in the profile.
import { Hono } from 'hono';
import { z } from 'zod';
import { ServiceFailure } from '../failure';
import { readPicture, removePicture, storePicture } from '../media/pictures';
import { IMAGE_MODELS, type ModelFacts, TEXT_MODELS, VIDEO_MODELS } from '../model/modelTables';
import { isHigherPlan, PLAN_KEYS } from '../payment/plans';
import { originOf, readBody, readForm } from '../request';
import type { Account, ServiceEnv, ServiceState } from '../state';
import { withBusinessPlan } from './business';
import { referralSource } from './referrals';
import { requireSession } from './sessions';
import { settingsChange } from './settings';

function modelField(models: ModelFacts[]) {
  return z.string().refine((id) => models.some((model) => model.id === id), 'unknown_model');
}

/** The fields that `/user/update` can change. The others have their own routes, or only the service changes them. */
const recordChange = z
  .object({
    currentChatModelWeb: modelField(TEXT_MODELS),
    currentChatImageModelWeb: modelField(IMAGE_MODELS),
    currentChatImageEditModel: modelField(IMAGE_MODELS),
    currentChatVideoModelWeb: modelField(VIDEO_MODELS),
    isAgreeShareImages: z.boolean(),
    settings: settingsChange,
  })
  .partial();

/** Returns the routes that send the user's record and change the profile. */
export function userRoutes(state: ServiceState) {
  const signedIn = requireSession(state);
  const routes = new Hono<ServiceEnv>();

  routes.get('/user', signedIn, (c) => c.json(withBusinessPlan(state, c.var.account)));

  routes.post('/user/update', signedIn, async (c) => {
    const { settings, ...fields } = await readBody(c, recordChange);
    const { user } = c.var.account;
    Object.assign(user, fields);
    user.settings = { ...user.settings, ...settings };
    return c.json({});
  });

  routes.post('/user/change-name', signedIn, async (c) => {
    const { firstnameWeb } = await readBody(c, z.object({ firstnameWeb: z.string().trim().max(100) }));
    c.var.account.user.firstnameWeb = firstnameWeb;
    return c.json({});
  });

  function removeAvatar({ user }: Account) {
    if (user.avatar) removePicture(state, user.avatar);
    user.avatar = undefined;
  }

  routes.post('/avatar', signedIn, async (c) => {
    const picture = await readPicture((await readForm(c)).get('avatar'));
    removeAvatar(c.var.account);
    c.var.account.user.avatar = storePicture(state, picture);
    return c.json({});
  });

  routes.delete('/avatar', signedIn, async (c) => {
    const { userId } = await readBody(c, z.object({ userId: z.number() }));
    if (userId !== c.var.account.user.id) throw new ServiceFailure(403, 'forbidden');
    removeAvatar(c.var.account);
    return c.json({});
  });

  routes.post('/user/unlink', signedIn, async (c) => {
    const { type } = await readBody(c, z.object({ type: z.enum(['tg', 'vk']) }));
    const { user } = c.var.account;
    if (!user.email) throw new ServiceFailure(409, 'last_way_in');
    if (type === 'vk') user.vkId = undefined;
    else Object.assign(user, { telegramId: undefined, telegramUsername: undefined });
    return c.json({});
  });

  routes.get('/user/referrer', signedIn, (c) => {
    const { account } = c.var;
    return c.json({
      referrerLink: `${originOf(c)}/auth/sign-up?utm_source=${referralSource(account)}`,
      totalBonus: account.referralBonus,
      referralsCount: account.referralsCount,
    });
  });

  function ownSubscriptionOf({ user }: Account) {
    if (!user.subscription) throw new ServiceFailure(409, 'no_plan');
    return user.subscription;
  }

  routes.post('/user/auto-renew', signedIn, async (c) => {
    const { isAutoRenew } = await readBody(c, z.object({ isAutoRenew: z.boolean() }));
    ownSubscriptionOf(c.var.account).autoRenewal = isAutoRenew;
    return c.json({});
  });

  routes.post('/user/lower', signedIn, async (c) => {
    const { nextSubscriptionType } = await readBody(c, z.object({ nextSubscriptionType: z.enum(PLAN_KEYS) }));
    const subscription = ownSubscriptionOf(c.var.account);
    // Accepts the current plan, too, because choosing it cancels an earlier change to a lower plan.
    if (isHigherPlan(nextSubscriptionType, subscription.type)) throw new ServiceFailure(409, 'not_lower_plan');
    subscription.nextSubscriptionType = nextSubscriptionType;
    return c.json({});
  });

  routes.post('/stat-event', async (c) => {
    await readBody(c, z.object({ event: z.string().min(1) }));
    return c.json({});
  });

  return routes;
}

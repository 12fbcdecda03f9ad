// The routes for business plans, which an owner shares with other accounts.
import { Hono } from 'hono';
import { z } from 'zod';
import { ServiceFailure } from '../failure';
import { emailField, originOf, readBody } from '../request';
import { type Account, findAccount, findByEmail, type ServiceEnv, type ServiceState } from '../state';
import type { UserRecord } from '../types';
import { createOneTimeTokens } from './oneTimeTokens';
import { requireSession } from './sessions';

/**
 * Counts the members without the owner, who can't join their own plan. With 29 members one more
 * can join; with 30 `join` refuses.
 */
const TEAM_PLACES = 30;

/**
 * An account outside a team looks up id 0, so no account may have this id.
 */
function ownerOf(state: ServiceState, account: Account): Account | undefined {
  return state.accounts.get(account.businessOwnerId ?? 0);
}

/**
 * `members` holds each member's limit, or null for no limit of their own. With 500 requests left
 * in the plan, a limit of 100 gives 100, a limit of 800 gives 500, and null gives 500. A limit of
 * 0 stays 0, because `??` replaces only null and undefined. An owner without a plan gives 0.
 */
function requestsLeftFor(owner: Account, memberId: number): number {
  const left = owner.user.subscription?.leftAnswersCount ?? 0;
  return Math.min(left, owner.members.get(memberId) ?? left);
}

/**
 * Returns the user's record as the demo service sends it to the client. The record of a business member contains the
 * owner's plan, as long as that is a business plan.
 */
export function withBusinessPlan(state: ServiceState, account: Account): UserRecord {
  const owner = ownerOf(state, account);
  if (!owner) return account.user;
  const { subscription, maxMessageContextLengthBySubscription } = owner.user;
  // If the owner's plan is no longer a business plan, the member stays in the team but sees their
  // own plan.
  if (subscription?.type !== 'business') return { ...account.user, isManagedByBusiness: true };
  // Builds a new object, so the owner's plan is never written into the member's stored record. It
  // is worked out anew on each call, and a change of the owner's plan shows at once.
  return {
    ...account.user,
    maxMessageContextLengthBySubscription,
    subscription: {
      ...subscription,
      leftAnswersCount: requestsLeftFor(owner, account.user.id),
      isDependentUser: true,
    },
  };
}

/** Returns the routes that add members to a business plan, limit their requests, and remove them. */
export function businessRoutes(state: ServiceState) {
  const signedIn = requireSession(state);
  // The value behind each token is the owner who sent the invitation.
  const invitations = createOneTimeTokens<Account>();
  const routes = new Hono<ServiceEnv>();

  function requireOwner(account: Account): Account {
    if (account.user.subscription?.type !== 'business') throw new ServiceFailure(403, 'not_business');
    return account;
  }

  // A membership is stored on both sides: in the owner's `members` and in the member's
  // `businessOwnerId`. Both checks come before the first change, so a refusal leaves neither side
  // half written. A new member starts with null, which means no limit of their own.
  function join(owner: Account, member: Account) {
    if (member === owner || member.businessOwnerId !== undefined) throw new ServiceFailure(409, 'already_member');
    if (owner.members.size >= TEAM_PLACES) throw new ServiceFailure(409, 'team_full');
    owner.members.set(member.user.id, null);
    member.businessOwnerId = owner.user.id;
  }

  function leave(member: Account) {
    // Must come before `businessOwnerId` is cleared, because `ownerOf` finds the owner through it.
    // For an account without an owner, both lines change nothing.
    ownerOf(state, member)?.members.delete(member.user.id);
    member.businessOwnerId = undefined;
  }

  // Looks only among this owner's members. An account that exists but belongs to another team
  // gives the same 404 as an unknown id, and so does any id if the caller has no members.
  function memberOf(owner: Account, userId: number): Account {
    const member = owner.members.has(userId) ? state.accounts.get(userId) : undefined;
    if (!member) throw new ServiceFailure(404, 'unknown_user');
    return member;
  }

  routes.get('/user/business/:ownerId', signedIn, (c) => {
    const { account } = c.var;
    const owner = state.accounts.get(Number(c.req.param('ownerId')));
    // Only the owner and the owner's members may read the team. An id that isn't a number becomes
    // NaN, finds no account and is refused here too.
    if (!owner || (owner !== account && account.businessOwnerId !== owner.user.id)) {
      throw new ServiceFailure(403, 'forbidden');
    }
    if (owner.members.size === 0) return c.json(null);
    const secondUsers = [...owner.members].map(([id, limitRequest]) => {
      const user = state.accounts.get(id)?.user;
      return {
        secondUserId: id,
        email: user?.email,
        telegramUsername: user?.telegramUsername,
        requestCount: requestsLeftFor(owner, id),
        limitRequest,
      };
    });
    // A member sees the owner's e-mail, but not the other members.
    return c.json({ secondUsers: owner === account ? secondUsers : [], mainUserEmail: owner.user.email });
  });

  routes.post('/user/connect-user', signedIn, async (c) => {
    const owner = requireOwner(c.var.account);
    const { identifier } = await readBody(c, z.object({ identifier: z.string().trim().min(1) }));
    // `data` is undefined if the text is no valid e-mail address. The text then counts as a
    // Telegram name.
    const email = emailField.safeParse(identifier).data;
    const name = identifier.replace(/^@/, '').toLowerCase();
    const member = email
      ? findByEmail(state, email)
      : findAccount(state, (user) => user.telegramUsername?.toLowerCase() === name);
    // The real service sends an e-mail, in which the invited person accepts. Here, only people without an account get
    // an e-mail. An existing account joins at once.
    if (member) join(owner, member);
    else if (!email) throw new ServiceFailure(404, 'unknown_telegram');
    else {
      // The token in this link is the one that GET `/user/connect-user` accepts, once and within
      // an hour. Nobody is a member until then, so a pending invitation takes no place in the
      // team.
      const link = `${originOf(c)}/auth/sign-up?connectBusiness=${invitations.issue(owner)}`;
      state.options.deliverEmail(`Invitation for ${email} to a business account: ${link}`);
    }
    return c.json({});
  });

  routes.get('/user/connect-user', signedIn, (c) => {
    const owner = invitations.take(c.req.query('token') ?? '');
    if (!owner) throw new ServiceFailure(410, 'link_used');
    // The same checks apply as for an account that is added directly, so the team may have become
    // full since the invitation was sent.
    join(owner, c.var.account);
    return c.json({});
  });

  routes.post('/user/disconnect-user', signedIn, async (c) => {
    const { userId } = await readBody(c, z.object({ userId: z.number() }));
    leave(memberOf(c.var.account, userId));
    return c.json({});
  });

  routes.post('/user/business-limit', signedIn, async (c) => {
    // Null removes the limit, while 0 leaves the member no requests at all.
    const { userId, limitAnswersCount } = await readBody(
      c,
      z.object({ userId: z.number(), limitAnswersCount: z.number().int().min(0).nullable() }),
    );
    // Called only for its check. Without it, `set` would add any id to the team, past the limit of
    // places and without a `businessOwnerId` on the other side.
    memberOf(c.var.account, userId);
    c.var.account.members.set(userId, limitAnswersCount);
    return c.json({});
  });

  routes.get('/user/leave-user', signedIn, (c) => {
    leave(c.var.account);
    return c.json({});
  });

  return routes;
}

/*
 * Composes the items of a digest from four sources, in this order: positions, trades of followed
 * people, watched markets and one daily brief. Each source yields drafts without ids, and
 * digestItems adds the ids once the order is settled. Sources with nothing to tell yield an empty
 * list, so the digest may be short or empty. Which account and which watches count comes from
 * digestOf; quotes are read at the moment of the call.
 */
import { digest as hash } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { DAY } from '../../world/markets/catalogue/worldModel.ts';
import { findEvent, findMarket, quoteOf } from '../../world/markets/world.ts';
import { dailyBriefs } from '../../world/news/dailyBriefs.ts';
import type { Person } from '../../world/people/people.ts';
import { followedMembers } from '../../world/social/follows.ts';
import { momentOf } from '../../world/social/postModel.ts';
import { postsOf } from '../../world/social/posts.ts';
import { linkedAccountsOf } from '../../world/venue/linkedAccounts.ts';
import { positionsOf } from '../../world/venue/venueAccount.ts';
import { digestOf } from './digestPreferences.ts';

export interface DigestItem {
  id: string;
  kind: 'position' | 'followed_activity' | 'watched_market' | 'daily_brief';
  title: string;
  detail: string | null;
  /** Only of the account that the person has named, and only when all of it is known. */
  economics?: { accountId: string; valueUsd: number; profitUsd: number };
  /** Where it leads, the nearest first. */
  actions: { target: 'market' | 'profile' | 'portfolio' | 'brief'; route: string }[];
}

const MOST_POSITIONS = 3;
const MOST_ACTIVITIES = 3;

type Draft = Omit<DigestItem, 'id'>;
const toMarket = (slug: string) => ({ target: 'market' as const, route: `/prediction/${slug}` });
/**
 * Rounds to whole cents: 0.537 becomes 54¢.
 */
const inCents = (price: number) => `${Math.round(price * 100)}¢`;

function positionItems(sandbox: Sandbox, person: Person): Draft[] {
  const accountId = digestOf(sandbox, person.id).preference.positionAccountId;
  // No account is chosen by default, so positions stay out of the digest until the person names
  // one.
  if (accountId === null) return [];
  const linked = linkedAccountsOf(sandbox, person.id).find((account) => account.accountId === accountId);
  // For "mpc" the holder is the person; any other id must still be among the linked accounts. One
  // that has since been unlinked has no holder and yields no items.
  const holder = accountId === 'mpc' ? person.id : linked?.holder;
  if (!holder) return [];
  return positionsOf(sandbox, holder)
    .filter(({ shares }) => shares > 0)
    .map(({ place: { market, outcome }, shares, cost }) => {
      const { price } = quoteOf(sandbox, market);
      // The quote is the price of outcome 0, and the other side is worth the rest. With a price of
      // 0.35, 40 shares of outcome 1 are worth 40 * 0.65 = 26 dollars; at a cost of 20 the profit
      // is 6. Sorting uses these exact values, and rounding to cents comes after the cut.
      const valueUsd = shares * (outcome === 0 ? price : 1 - price);
      return { market, outcome, shares, valueUsd, profitUsd: valueUsd - cost };
    })
    .sort((one, other) => other.valueUsd - one.valueUsd)
    .slice(0, MOST_POSITIONS)
    .map(({ market, outcome, shares, valueUsd, profitUsd }) => ({
      kind: 'position',
      title: market.question,
      detail: `${shares} shares of ${market.outcomes[outcome]}`,
      economics: {
        accountId,
        valueUsd: Number(valueUsd.toFixed(2)),
        profitUsd: Number(profitUsd.toFixed(2)),
      },
      actions: [toMarket(market.event.slug), { target: 'portfolio', route: '/portfolio' }],
    }));
}

function followedItems(sandbox: Sandbox, person: Person): Draft[] {
  // Keyed by user id because posts name their author that way; it both tests for following and
  // supplies the name to show.
  const followed = new Map(followedMembers(sandbox, person.id).map((member) => [member.userId, member]));
  // The limit applies after the posts of strangers and those without a trade are dropped, so they
  // take up no places. A post exactly one DAY old is already too old.
  return postsOf(sandbox)
    .filter((post) => post.visibility === 'public' && momentOf(post) > sandbox.now() - DAY)
    .flatMap(({ authorId, market, outcome, trade, price }): Draft[] => {
      const member = followed.get(authorId);
      if (!member || !trade) return [];
      const verb = trade.action === 'BUY' ? 'bought' : 'sold';
      return [
        {
          kind: 'followed_activity',
          title: `${member.displayName || member.username} ${verb} ${market.outcomes[outcome]}`,
          detail: `${market.question} · at ${inCents(price)}`,
          actions: [
            toMarket(market.event.slug),
            { target: 'profile', route: `/social/profile/${member.profileId}` },
          ],
        },
      ];
    })
    .slice(0, MOST_ACTIVITIES);
}

function watchedItems(sandbox: Sandbox, person: Person): Draft[] {
  return digestOf(sandbox, person.id).watches.flatMap(({ providerRef }): Draft[] => {
    const market = findMarket(sandbox, providerRef);
    // A reference may name a market or an event, so the market is tried first. An event stands in
    // through its first market; without one the watch yields nothing.
    const event = market?.event ?? findEvent(sandbox, providerRef);
    const first = market ?? event?.markets[0];
    if (!event || !first) return [];
    // Shown for a market or for an event with a single market. With several markets the price of
    // the first would not speak for the event, so the detail is null.
    const detail = `${first.outcomes[0]} stands at ${inCents(quoteOf(sandbox, first).price)}`;
    return [
      {
        kind: 'watched_market',
        title: market?.question ?? event.title,
        detail: market || event.markets.length === 1 ? detail : null,
        actions: [toMarket(event.slug)],
      },
    ];
  });
}

/** What a person's digest tells this morning. `partial` says that something they watch could not be found. */
export function digestItems(sandbox: Sandbox, person: Person): { items: DigestItem[]; partial: boolean } {
  // Previews are dropped before the cut, so a preview at the top does not cost the digest its
  // brief.
  const briefs = dailyBriefs(sandbox)
    .filter(({ preview }) => !preview)
    .slice(0, 1)
    .map(
      ({ headline, slug }): Draft => ({
        kind: 'daily_brief',
        title: headline,
        detail: null,
        actions: [{ target: 'brief', route: `/news/${slug}` }],
      }),
    );
  // Kept apart from the drafts because its length is compared below. Each watch gives at most one
  // item, so 3 watches with 2 items mean that one was not found.
  const watched = watchedItems(sandbox, person);
  const drafts = [
    ...positionItems(sandbox, person),
    ...followedItems(sandbox, person),
    ...watched,
    ...briefs,
  ];
  // The id depends on the draft's content and its place, so two equal drafts in one digest still
  // get different ids.
  return {
    items: drafts.map((draft, index) => ({ id: hash('digest item', draft, index).slice(0, 24), ...draft })),
    partial: watched.length < digestOf(sandbox, person.id).watches.length,
  };
}

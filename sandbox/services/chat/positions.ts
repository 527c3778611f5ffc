import type { Json } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { balanceOf } from '../../world/chains/ledger.ts';
import { withGaps } from '../../world/gaps.ts';
import type { WorldMarket } from '../../world/markets/catalogue/worldModel.ts';
import { quoteOf } from '../../world/markets/world.ts';
import type { Person } from '../../world/people/people.ts';
import type { Member } from '../../world/social/members.ts';
import { bucketOf } from '../../world/social/postModel.ts';
import { PREDICTION_CASH } from '../../world/tokens/catalogue.ts';
import { type Holding, ownHoldings } from '../../world/traders/holdings.ts';
import { isSmart, recordsOf } from '../../world/traders/records.ts';
import { venueAccountOf, walletOf } from '../../world/venue/venueAccount.ts';

/** What somebody showed of their holdings. What it is worth is worked out whenever it is looked at. */
export type SharedPosition = Pick<Holding, 'market' | 'outcome' | 'shares' | 'avgPrice'>;

/** The crowd's records as they stood when the first room was opened: they take long, and reputations change slowly. */
const crowdRecords = defineState((sandbox) => recordsOf(sandbox).byWallet);

/** What somebody holds and has not sold, in one market or in all. */
export function openPositions(sandbox: Sandbox, member: Member, market?: WorldMarket): SharedPosition[] {
  const holdings = member.person
    ? ownHoldings(sandbox, member.person.id)
    : (crowdRecords(sandbox).get(member.walletAddress)?.open ?? []);
  return holdings.filter(
    (holding) => holding.closedAt === undefined && (!market || holding.market === market),
  );
}

export const isTopTrader = (sandbox: Sandbox, { walletAddress }: Member): boolean => {
  const record = crowdRecords(sandbox).get(walletAddress);
  return record !== undefined && isSmart(record);
};

function ownTier(sandbox: Sandbox, { id }: Person) {
  if (venueAccountOf(sandbox, id).fills.length > 0) return 'trader';
  return balanceOf(sandbox, 'polygon', walletOf(sandbox, id), PREDICTION_CASH) > 0n ? 'depositor' : 'new';
}

/** How far somebody has come here: "new", "depositor", "trader" or "ranked". */
export function reputationOf(sandbox: Sandbox, member: Member): string {
  if (member.person) return ownTier(sandbox, member.person);
  if (isTopTrader(sandbox, member)) return 'ranked';
  const tier = crowdRecords(sandbox).get(member.walletAddress)?.tier;
  return tier === 'veteran' || tier === 'active' ? 'trader' : 'depositor';
}

export const sideOf = (outcome: 0 | 1) => (outcome === 0 ? 'YES' : 'NO');

export const marketRef = ({ event, question, conditionId }: WorldMarket): Json =>
  withGaps({ platform: event.platform, identifier: event.slug, question }, conditionId, {
    question: undefined,
  });

/** What the position is worth at this moment. */
export function worthOf(sandbox: Sandbox, { market, outcome, shares }: SharedPosition): number {
  const first = quoteOf(sandbox, market).price;
  return shares * (outcome === 0 ? first : 1 - first);
}

/** The card of a position, with its figures of this moment. */
export function positionCard(sandbox: Sandbox, position: SharedPosition) {
  const { market, outcome, shares, avgPrice } = position;
  const worth = worthOf(sandbox, position);
  const card = {
    type: 'position' as const,
    side: sideOf(outcome),
    sizeBucket: bucketOf(worth),
    unrealizedPnl: Number((worth - shares * avgPrice).toFixed(2)),
    marketRef: marketRef(market),
  };
  return withGaps(card, market.tokenIds[outcome], { unrealizedPnl: undefined });
}

export const marketCard = (sandbox: Sandbox, market: WorldMarket) => {
  const card = {
    type: 'market' as const,
    yesPrice: quoteOf(sandbox, market).price,
    marketRef: marketRef(market),
  };
  return withGaps(card, market.conditionId, { yesPrice: undefined });
};

/*
 * Shows a trader's best and worst closed positions, unless the trader's wallet is marked private
 * and somebody else asks. The marks live in a set kept per sandbox, which two levers fill and
 * empty and the route reads. Wallets go into the set in lower case, and the route looks them up as
 * the record spells them, so records must hold them in lower case too.
 */
import { Refusal, stableId } from '../../../api.ts';
import { addLever, field } from '../../../levers.ts';
import { defineState, type Sandbox } from '../../../sandbox.ts';
import { withGaps } from '../../../world/gaps.ts';
import { marketNames } from '../../../world/markets/marketViews.ts';
import { memberByWallet } from '../../../world/social/members.ts';
import { costOf, type Holding, profitOf } from '../../../world/traders/holdings.ts';
import { needRecord, rounded, type TraderRecord } from '../../../world/traders/records.ts';
import { insightsRoutes, whole } from '../asked.ts';

/** Wallets, in lower case, whose best and worst calls only their owners see. */
export const privateHighlights = defineState(() => new Set<string>());

function highlightsOf({ closed, trader }: TraderRecord, limit: number, origin: string) {
  // Hides the imported query reader of the same name inside this function.
  const whole = (holding: Holding) => ({
    id: stableId('highlight', trader.wallet, holding.market.conditionId, holding.outcome, holding.closedAt),
    ...marketNames(holding.market, origin),
    outcome: holding.market.outcomes[holding.outcome],
    costBasisUsd: rounded(costOf(holding)),
    realizedPnlUsd: rounded(profitOf(holding)),
    avgEntryPrice: rounded(holding.avgPrice, 4),
    closedAt: new Date(holding.closedAt ?? 0).toISOString(),
  });
  const shown = (holding: Holding) => {
    const highlight = whole(holding);
    // Names the value each of these fields takes when it is left as a gap. Id, outcome and
    // realizedPnlUsd are not in this list.
    return withGaps(highlight, highlight.id, {
      icon: null,
      costBasisUsd: null,
      avgEntryPrice: null,
      eventSlug: undefined,
      marketSlug: undefined,
    });
  };
  // Copied first, because sort works in place and closed belongs to the record. A result of
  // exactly 0 counts among the worst, and the reversal puts the largest loss first. Profits of 50,
  // 10, 0 and -30 with a limit of 2 give 50 and 10 as best, then -30 and 0 as worst.
  const byProfit = [...closed].sort((one, other) => profitOf(other) - profitOf(one));
  return {
    best: byProfit
      .filter((holding) => profitOf(holding) > 0)
      .slice(0, limit)
      .map(shown),
    worst: byProfit
      .filter((holding) => profitOf(holding) <= 0)
      .reverse()
      .slice(0, limit)
      .map(shown),
  };
}

export function highlights(sandbox: Sandbox): void {
  insightsRoutes(sandbox, ({ get }) => {
    get('/traders/:address/highlights', { limit: whole(1, 50) }, ({ named, person, query, origin }) => {
      const record = needRecord(sandbox, named('address'), person);
      const { wallet } = record.trader;
      // The check on person comes first because a request may be anonymous. Comparing optional ids
      // alone would let undefined equal undefined for a wallet without a member.
      const isOwn = person !== undefined && memberByWallet(sandbox, wallet)?.userId === person.id;
      if (privateHighlights(sandbox).has(wallet) && !isOwn) {
        throw new Refusal(403, 'HIGHLIGHTS_PRIVATE', 'This trader keeps their highlights private.');
      }
      return highlightsOf(record, query.limit ?? 5, origin);
    });
  });

  const fields = { wallet: field.text('Wallet', { example: '0x…' }) };
  addLever(sandbox, {
    path: '/private-highlights',
    name: "Make a trader's highlights private",
    about: 'From now on only the trader sees their best and worst calls.',
    fields,
    run({ wallet }) {
      // Adding a wallet twice changes nothing, and the wallet is not checked against the known
      // traders.
      privateHighlights(sandbox).add(wallet.toLowerCase());
      return { message: `The highlights of ${wallet} are private.` };
    },
  });
  addLever(sandbox, {
    path: '/private-highlights',
    method: 'DELETE',
    name: "Show a trader's highlights again",
    about: 'Everybody sees them.',
    fields,
    run({ wallet }) {
      // Removing a wallet that was not private has no effect, yet the same message is returned.
      privateHighlights(sandbox).delete(wallet.toLowerCase());
      return { message: `Everybody sees the highlights of ${wallet}.` };
    },
  });
}

/*
 * Works out what one membership has brought its clan, in dollars for each period. Present members
 * are valued afresh from their holdings at every call, while former ones are read from the figures
 * frozen in `left`, so their later trades change nothing.
 */
import type { Sandbox } from '../../sandbox.ts';
import { type Holding, ownHoldings, profitAt } from '../traders/holdings.ts';
import { recordsOf, sumOf } from '../traders/records.ts';
import { type Membership, PERIODS, type Period, type Profits } from './clanModel.ts';
import { memberByUser } from './members.ts';

function holdingsOf(sandbox: Sandbox, userId: string): readonly Holding[] {
  const member = memberByUser(sandbox, userId);
  if (member?.person) return ownHoldings(sandbox, member.person.id);
  const record = member && recordsOf(sandbox).byWallet.get(member.walletAddress);
  return record ? [...record.open, ...record.closed] : [];
}

/** What somebody's trades have made since they joined. Only the time in the clan counts. */
export function contributionsOf(sandbox: Sandbox, { userId, joinedAt, left }: Membership): Profits {
  const now = sandbox.now();
  if (left) {
    // Frozen figures count whole until the leaving itself is older than the period: eight days
    // after it, `7d` gives null while `30d` still gives its full sum.
    const within = (period: Period) => (left.at > now - PERIODS[period] ? left.profits[period] : null);
    return { '7d': within('7d'), '30d': within('30d'), all: left.profits.all };
  }
  // A holding closed before the join must not pass as a trade, or the result would be numbers
  // instead of null.
  const holdings = holdingsOf(sandbox, userId).filter(
    ({ closedAt }) => closedAt === undefined || closedAt > joinedAt,
  );
  const since = (start: number) => {
    // Two days after joining, all three periods start at the join and are equal.
    const from = Math.max(start, joinedAt);
    return sumOf(holdings, (holding) => profitAt(holding, now, now) - profitAt(holding, from, now));
  };
  if (holdings.length === 0) return { '7d': null, '30d': null, all: null };
  return { '7d': since(now - PERIODS['7d']), '30d': since(now - PERIODS['30d']), all: since(joinedAt) };
}

import type { Sandbox } from '../../sandbox.ts';
import { type Account, type Holding, isUnified, type Ledger, openOrdersOf } from './accounts.ts';
import { abs, max, min, sum, valueAt } from './amounts.ts';
import { markOf } from './books.ts';
import { DEXES, type Dex, type Market, type PerpMarket } from './markets.ts';

/** What of an account's money is held, and what is free. Holds follow from the open orders. */

export function holdingIn(account: Account, market: Market): Holding {
  const held = market.kind === 'perp' ? account.positions.get(market) : account.tokens.get(market.token);
  return held ?? { size: 0n, cost: 0n };
}

/** What resting orders hold of a spot token or of "USDC". */
export function holdOn(account: Account, token: string): bigint {
  return sum(
    openOrdersOf(account).map(({ market, isBuy, price, left }) => {
      if (market.kind === 'perp' || token !== (isBuy ? 'USDC' : market.token)) return 0n;
      return isBuy ? valueAt(price, left) : left;
    }),
  );
}

export const leverageOf = (account: Account, market: PerpMarket) =>
  account.leverages.get(market) ?? { value: Math.min(market.maxLeverage, 20), isCross: true };

export const marginFor = (account: Account, market: PerpMarket, value: bigint): bigint =>
  value / BigInt(leverageOf(account, market).value);

/** The positions on a dex at their mark prices. */
export function positionsOn(sandbox: Sandbox, account: Account, dex: Dex) {
  return [...account.positions]
    .filter(([market]) => market.dex === dex)
    .map(([market, { size, cost }]) => {
      const value = valueAt(markOf(sandbox, market), abs(size));
      const pnl = size > 0n ? value - cost : cost - value;
      return { market, size, cost, value, pnl, margin: marginFor(account, market, value) };
    });
}

/** The USDC of one ledger that neither orders nor positions need. */
export function freeIn(sandbox: Sandbox, account: Account, ledger: Ledger): bigint {
  if (ledger === 'spot') return max(account.usdc.spot - holdOn(account, 'USDC'), 0n);
  const positions = positionsOn(sandbox, account, ledger).map(({ margin, pnl }) => margin - pnl);
  const orders = openOrdersOf(account).map(({ market, price, left, reduceOnly, trigger }) =>
    market.kind === 'perp' && market.dex === ledger && !reduceOnly && !trigger
      ? marginFor(account, market, valueAt(price, left))
      : 0n,
  );
  return max(account.usdc[ledger] - sum(positions) - sum(orders), 0n);
}

/** The other ledgers that this one draws on by itself. */
function pooledWith(account: Account, ledger: Ledger): readonly Ledger[] {
  if (isUnified(account)) return (['spot', ...DEXES] as const).filter((other) => other !== ledger);
  return account.dexAbstraction && ledger !== 'spot' && ledger !== '' ? [''] : [];
}

/** Brings so much free USDC together in a ledger. False, and nothing moved, when there is less. */
export function gather(
  sandbox: Sandbox,
  account: Account,
  ledger: Ledger,
  amount: bigint,
  sources = pooledWith(account, ledger),
): boolean {
  let missing = amount - freeIn(sandbox, account, ledger);
  if (missing > sum(sources.map((source) => freeIn(sandbox, account, source)))) return false;
  for (const source of sources) {
    const moved = max(min(missing, freeIn(sandbox, account, source)), 0n);
    account.usdc[source] -= moved;
    account.usdc[ledger] += moved;
    missing -= moved;
  }
  return true;
}

/** Cash for predictions is spot USDC, and the perps balance as long as no position leans on it. */
const cashSources = (account: Account): Ledger[] =>
  [...account.positions.keys()].some(({ dex }) => dex === '') ? [] : [''];

export function predictionCashOf(sandbox: Sandbox, account: Account): { free: bigint; held: bigint } {
  const ledgers: Ledger[] = ['spot', ...cashSources(account)];
  return {
    free: sum(ledgers.map((ledger) => freeIn(sandbox, account, ledger))),
    held: holdOn(account, 'USDC'),
  };
}

/** Has so much prediction cash ready in spot, as the backend does before it spends it. */
export const gatherPredictionCash = (sandbox: Sandbox, account: Account, amount: bigint): boolean =>
  gather(sandbox, account, 'spot', amount, cashSources(account));

import * as v from 'valibot';
import { validValues } from '@/core/schemas';
import { serverNow } from '@/core/serverClock';
import { createPersonStore } from '@/core/stores/createStore';
import { waitAtMost } from '@/platform/timeLimit';
import { type PolymarketPositionRecord, withFigures } from './positionRecords';

/**
 * The venue's lists hear of a trade within one to three minutes, the chain within seconds. Until then, the chain says how many
 * shares there are: what was bought would be missing, and what was sold would be offered once more.
 */

const LISTED_WITHIN_MS = 4 * 60_000;
/** A list waits no longer for a slow node. */
const LONGEST_LOOK_MS = 3000;
/** What a fee or a rounded sale leaves is no position. */
const DUST = 0.01;

const Fill = v.object({
  /** The order, or the purchase. */
  id: v.string(),
  /** Less than nothing when they were sold. */
  shares: v.number(),
  dollars: v.number(),
});
type Fill = v.InferOutput<typeof Fill>;

const Trade = v.object({
  /** The market's; a new position is named by it. */
  conditionId: v.string(),
  /** The latest last. */
  fills: v.array(Fill),
  /** Milliseconds, by the server's clock. */
  at: v.number(),
});
type Trade = v.InferOutput<typeof Trade>;

/** By the outcome's token. The app can be closed before the list has heard. */
const useFreshTrades = createPersonStore<{ trades: Readonly<Record<string, Trade>> }>(
  () => ({ trades: {} }),
  {
    name: 'prediction-fresh-trades',
    pick: ({ trades }) => ({ trades }),
    schema: v.object({ trades: validValues(Trade) }),
  },
);

function readTrades(): [tokenId: string, trade: Trade][] {
  const now = serverNow();
  return Object.entries(useFreshTrades.getState().trades).filter(
    ([, { at }]) => Math.abs(now - at) < LISTED_WITHIN_MS,
  );
}

/** For an order that may trade, and for every trade that somebody tells of. */
export function noteTrade(tokenId: string, conditionId = '', at = serverNow(), fill?: Fill): void {
  // Other venues have other names.
  if (!/^\d+$/.test(tokenId)) return;
  const trades = Object.fromEntries(readTrades());
  const { [tokenId]: before = { conditionId: '', fills: [] } } = trades;
  const others = before.fills.filter(({ id }) => id !== fill?.id);
  trades[tokenId] = {
    conditionId: conditionId || before.conditionId,
    fills: fill ? [...others, fill] : before.fills,
    at,
  };
  useFreshTrades.setState({ trades });
}

type Amount = number | string | null;

interface TradedOrder {
  orderId: string;
  tokenId: string;
  /** 0 buys, 1 sells. */
  side: 0 | 1;
  conditionId?: string;
  /** Default: now. */
  at?: number;
}

/** What an order has traded, as soon as that is known. */
export function noteOrderFill(
  { orderId: id, tokenId, side, conditionId, at }: TradedOrder,
  { filledShares, filledNotionalUsd }: { filledShares?: Amount; filledNotionalUsd?: Amount } = {},
): void {
  const [shares, dollars] = [Number(filledShares), Number(filledNotionalUsd)];
  if (!(shares > 0 && dollars >= 0)) return;
  noteTrade(tokenId, conditionId, at, { id, shares: side === 1 ? -shares : shares, dollars });
}

/** The list of what a wallet holds, with the shares that were traded lately as the chain has them. */
export async function withFreshTrades(
  wallet: string,
  records: PolymarketPositionRecord[],
): Promise<PolymarketPositionRecord[]> {
  const trades = readTrades();
  if (trades.length === 0) return records;
  const { polygonService } = await import('@/core/chains/evm/PolygonService');
  const looks = trades.map(async ([tokenId, trade]): Promise<Holding[]> => {
    const shares = await polygonService.getOutcomeShares(wallet, tokenId).catch(() => undefined);
    return shares === undefined ? [] : [{ tokenId, trade, shares: Number(shares) / 1e6 }];
  });
  const held = await waitAtMost(LONGEST_LOOK_MS, Promise.all(looks));
  return (held?.flat() ?? []).reduce(layShares, records);
}

interface Holding {
  tokenId: string;
  trade: Trade;
  shares: number;
}

function layShares(records: PolymarketPositionRecord[], { tokenId, trade, shares }: Holding) {
  const listed = records.find((record) => record.tokenId === tokenId);
  const { size = 0, initialValue = listed ? undefined : 0 } = listed ?? {};
  if (Math.abs(size - shares) < DUST) return records;
  const others = records.filter((record) => record !== listed);
  if (shares < DUST) return others;
  const { conditionId, fills } = trade;
  // Nobody could tell what it is.
  if (!listed && !conditionId) return records;
  const unheard = findUnheard(fills, shares - size);
  const cost =
    initialValue === undefined ? undefined : addUp({ shares: size, dollars: initialValue }, unheard);
  const [price] = unheard.flatMap((fill) => fill.dollars / Math.abs(fill.shares) || []).slice(-1);
  const figures = { size: shares, initialValue: cost, value: undefined, pnl: undefined };
  const avgPrice = cost === undefined ? listed?.avgPrice : undefined;
  return [
    ...others,
    withFigures({ tokenId, conditionId, currentPrice: price, ...listed, ...figures, avgPrice }),
  ];
}

/** Of what was bought, a fee can have taken a little. */
const MOST_FEE = 0.1;

/** The latest fills that make the difference between the list and the chain. */
function findUnheard(fills: readonly Fill[], difference: number): readonly Fill[] {
  for (let count = 1; count <= fills.length; count += 1) {
    const latest = fills.slice(-count);
    const sum = latest.reduce((shares, fill) => shares + fill.shares, 0);
    const most = Math.max(...latest.map(({ shares }) => Math.abs(shares)));
    if (Math.abs(sum - difference) <= most * MOST_FEE) return latest;
  }
  return [{ id: '', shares: difference, dollars: Number.NaN }];
}

/** What the shares have cost: a sale takes its part of it. Undefined when nobody can tell. */
function addUp(held: Omit<Fill, 'id'>, fills: readonly Fill[]): number | undefined {
  let { shares, dollars } = held;
  for (const fill of fills) {
    dollars += fill.shares < 0 ? (dollars * fill.shares) / shares : fill.dollars;
    shares += fill.shares;
  }
  return Number.isFinite(dollars) ? dollars : undefined;
}

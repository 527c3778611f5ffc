import * as v from 'valibot';
import { getShareKind } from '@/core/chains/venue/polymarket';
import { parseNumeric } from '@/core/records';
import { maybe, validValues } from '@/core/schemas';
import { serverNow } from '@/core/serverClock';
import { createPersonStore } from '@/core/stores/createStore';
import { isComboPaying } from '../presentation';
import { isFreshTrade, lookUpShares } from '../sharesOnChain';
import { ComboPositionRecord } from './comboPositions';

/**
 * The venue's list of combos hears minutes later of what was bought, sold or paid out. Until then, the chain says how many shares
 * there are.
 */

const Trade = v.object({
  /** Milliseconds, by the server's clock. */
  at: v.number(),
  /** One that was bought, as the list will name it. */
  bought: maybe(ComboPositionRecord),
});

/** By the combo's token. The app can be closed before the list has heard. */
const useFreshCombos = createPersonStore<{
  trades: Readonly<Record<string, v.InferOutput<typeof Trade>>>;
}>(() => ({ trades: {} }), {
  name: 'prediction-fresh-combos',
  pick: ({ trades }) => ({ trades }),
  schema: v.object({ trades: validValues(Trade) }),
});

const readTrades = () =>
  Object.entries(useFreshCombos.getState().trades).filter(([, trade]) => isFreshTrade(trade));

/** What names a combo's shares on the chain, as decimal text; undefined for any other id. */
export const readComboToken = (id = ''): string | undefined =>
  /^(\d+|0x[\da-f]+)$/i.test(id) && getShareKind(id) === 'combo' ? String(BigInt(id)) : undefined;

/** For a purchase or a sale that is about to be made. */
export function noteComboTrade(id: string, bought?: ComboPositionRecord): void {
  const tokenId = readComboToken(id);
  if (!tokenId) return;
  const trades = Object.fromEntries(readTrades());
  // What was bought a moment ago can be sold before it is listed.
  trades[tokenId] = { at: serverNow(), bought: bought ?? trades[tokenId]?.bought };
  useFreshCombos.setState({ trades });
}

/** The list of the combos that a wallet holds, with those that it may not have heard of yet as the chain has them. */
export async function withFreshCombos(
  wallet: string,
  listed: readonly ComboPositionRecord[],
): Promise<ComboPositionRecord[]> {
  const trades = new Map(readTrades());
  // The list goes on naming all that was ever sold or paid out.
  const held = listed.filter(({ sharesBalance }) => parseNumeric(sharesBalance) !== 0);
  const known = new Set(held.map(({ comboPositionId }) => readComboToken(comboPositionId)));
  const unlisted = [...trades].flatMap(([id, { bought }]) => (bought && !known.has(id) ? bought : []));
  const combos = await Promise.all(
    [...held, ...unlisted].map(async (combo) => {
      const tokenId = readComboToken(combo.comboPositionId);
      const isAsked = tokenId && (trades.has(tokenId) || isComboPaying(combo.status));
      const tradedAt = trades.get(tokenId ?? '')?.at ?? 0;
      const shares = isAsked ? await lookUpShares(wallet, tokenId, tradedAt) : undefined;
      if (shares === undefined) return unlisted.includes(combo) ? [] : combo;
      return shares > 0 ? withShares(combo, shares) : [];
    }),
  );
  return combos.flat();
}

/** What was bought or sold since counts by the average. */
function withShares(combo: ComboPositionRecord, shares: number): ComboPositionRecord {
  const { sharesBalance, currentValueUsdc: value, entryCostUsdc: cost } = combo;
  const part = shares / (parseNumeric(sharesBalance) ?? shares);
  return {
    ...combo,
    sharesBalance: String(shares),
    currentValueUsdc: value && value * part,
    entryCostUsdc: cost && cost * part,
  };
}

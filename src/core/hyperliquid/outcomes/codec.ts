/**
 * The names of one side of a HIP-4 outcome. All come from its encoding, outcome id × 10 + side. The YES side of
 * outcome 12 is "#120" in books and orders, "+120" in balances, asset 100000120 in actions, and "o12" once settled.
 */
import { addDecimalStrings } from '@/core/chains/decimalAmounts';

export const HIP4_OUTCOME_ASSET_ID_OFFSET = 100_000_000;

// Not "hip4:", which begins a condition id and is followed there by the outcome id, not the encoding.
const PORTFOLIO_PREFIX = 'hip4-outcome:';

export type Hip4Side = 'YES' | 'NO';

export interface Hip4OutcomeIdentity {
  outcomeId: number;
  sideIndex: 0 | 1;
  side: Hip4Side;
  encoding: number;
  coin: string;
  tokenName: string;
  assetId: number;
  /** The address of the side's row in the portfolio. */
  portfolioAddress: string;
}

export type Hip4SpotBalanceCoin =
  { kind: 'active'; outcome: Hip4OutcomeIdentity } | { kind: 'settled'; outcomeId: number; coin: string };

type MaybeText = string | null | undefined;

export const encodeHip4Outcome = (outcomeId: number, side: Hip4Side): number =>
  outcomeId * 10 + (side === 'YES' ? 0 : 1);

export const getHip4OutcomeCoin = (outcomeId: number, side: Hip4Side): string =>
  `#${encodeHip4Outcome(outcomeId, side)}`;

export const getHip4OutcomeTokenName = (outcomeId: number, side: Hip4Side): string =>
  `+${encodeHip4Outcome(outcomeId, side)}`;

export const getHip4OutcomeAssetId = (outcomeId: number, side: Hip4Side): number =>
  HIP4_OUTCOME_ASSET_ID_OFFSET + encodeHip4Outcome(outcomeId, side);

export function decodeHip4Encoding(encoding: unknown): Hip4OutcomeIdentity | null {
  // Beyond the safe integers the last digit, which is the side, is no longer the one that was written.
  if (typeof encoding !== 'number' || !Number.isSafeInteger(encoding) || encoding < 0) return null;
  const sideIndex = encoding % 10;
  if (sideIndex !== 0 && sideIndex !== 1) return null;
  const outcomeId = (encoding - sideIndex) / 10;
  const side = sideIndex === 0 ? 'YES' : 'NO';
  return {
    outcomeId,
    sideIndex,
    side,
    encoding,
    coin: getHip4OutcomeCoin(outcomeId, side),
    tokenName: getHip4OutcomeTokenName(outcomeId, side),
    assetId: getHip4OutcomeAssetId(outcomeId, side),
    portfolioAddress: `${PORTFOLIO_PREFIX}${encoding}`,
  };
}

/** The number of a text that is the prefix, in either letter case, and then digits only. */
function numberAfter(prefix: string, text: MaybeText): number | null {
  const folded = text?.trim().toLowerCase();
  const digits = folded?.startsWith(prefix) ? folded.slice(prefix.length) : '';
  return /^\d+$/.test(digits) ? Number(digits) : null;
}

export const parseHip4OutcomeCoin = (text: MaybeText) => decodeHip4Encoding(numberAfter('#', text));

export const parseHip4OutcomeTokenName = (text: MaybeText) => decodeHip4Encoding(numberAfter('+', text));

export const parseHip4PortfolioAddress = (text: MaybeText) =>
  decodeHip4Encoding(numberAfter(PORTFOLIO_PREFIX, text));

/** Reads a coin, a token name or a portfolio address. */
export const parseHip4Identifier = (text: string): Hip4OutcomeIdentity | null =>
  parseHip4OutcomeCoin(text) ?? parseHip4OutcomeTokenName(text) ?? parseHip4PortfolioAddress(text);

/** Whether a spot balance is shares of a live outcome or what a settled one has left. Null for any other token. */
export function parseHip4SpotBalanceCoin(text: MaybeText): Hip4SpotBalanceCoin | null {
  const outcome = parseHip4OutcomeTokenName(text);
  if (outcome) return { kind: 'active', outcome };
  const outcomeId = numberAfter('o', text);
  if (outcomeId === null || !Number.isSafeInteger(outcomeId)) return null;
  return { kind: 'settled', outcomeId, coin: `o${outcomeId}` };
}

/** The shares that no resting order holds. Anything but a positive finite number means none. */
export function getAvailableHip4OutcomeBalance(
  balances: readonly { coin: string; total: string; hold: string }[] | null | undefined,
  outcomeId: number,
  side: Hip4Side,
): number {
  const tokenName = getHip4OutcomeTokenName(outcomeId, side);
  const balance = balances?.find(({ coin }) => coin === tokenName);
  // In floating point 8.2 - 0.2 is less than 8, and a sale of whole shares would leave one behind.
  return balance ? Number(addDecimalStrings([balance.total, `-${balance.hold}`])) : 0;
}

import { useAuthStore } from '@/core/auth/authStore';
import { formatRawAmount, legacyNumberToDecimalString } from '@/core/chains/decimalAmounts';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import { noteOwner, type WorkOwner } from '@/core/session/owner';

/** "claim" collects winnings, "clear" removes what is worth nothing. "redeem" is for what may be either. */
type RedemptionKind = 'claim' | 'clear' | 'redeem';

export interface PositionRedemptionParams {
  conditionId: string;
  /** Empty when it is not known. */
  tokenId: string;
  shareBalance: number;
  negativeRisk?: boolean;
  /** Base units of the first and the second outcome. */
  amounts?: [string, string];
  /** Default: "claim". */
  redemptionKind?: RedemptionKind;
  eventTitle?: string;
  /** The dollars being collected, if they are known. */
  amount?: number;
}

export type PositionToRedeem = Pick<
  PredictionPosition,
  'conditionId' | 'tokenId' | 'size' | 'outcomeIndex' | 'negativeRisk' | 'predictionAccount' | 'question'
>;

const SHARE_DECIMALS = 6;
/** Up to this many dollars, a payout is dust. */
const DUST = 0.01;

export function getRedemptionKind(amount: number | undefined): RedemptionKind {
  if (amount === undefined) return 'redeem';
  return amount > DUST ? 'claim' : 'clear';
}

/** A redemption belongs to a person and to the wallet that signs for them. */
export const noteRedeemer = (): WorkOwner =>
  noteOwner({ account: () => useAuthStore.getState().user?.bnbWallet?.toLowerCase() });

/**
 * What a redemption needs to know of a position, with its shares as the chain counts them. `amount` is in dollars, if
 * it is known. Gives nothing without a condition id, or when somebody else is signed in by the time the chain has
 * answered.
 */
export async function buildPositionRedemptionParams(
  position: PositionToRedeem,
  user: { polymarketProxyAddress?: string | null } | null | undefined,
  amount: number | undefined,
): Promise<PositionRedemptionParams | undefined> {
  const { conditionId, tokenId = '', size = 0, negativeRisk } = position;
  if (!conditionId) return undefined;
  const owner = noteRedeemer();
  const holder = position.predictionAccount?.accountAddress ?? user?.polymarketProxyAddress;
  const onChain = tokenId && holder ? await readShares(holder, tokenId) : undefined;
  if (!owner.isCurrent()) return undefined;

  const needsAmounts = onChain !== undefined || negativeRisk;
  const units = onChain ? String(onChain) : needsAmounts ? toBaseUnits(size) : undefined;
  return {
    conditionId,
    tokenId,
    shareBalance: onChain ? Number(formatRawAmount(onChain, SHARE_DECIMALS)) : size,
    negativeRisk,
    amounts: units === undefined ? undefined : amountsOf(units, position.outcomeIndex),
    redemptionKind: getRedemptionKind(amount),
    eventTitle: position.question,
    amount,
  };
}

/** None where nobody says which outcome it is: named for the wrong one, they would be refused. */
function amountsOf(units: string, outcomeIndex: number | undefined): [string, string] | undefined {
  if (outcomeIndex === undefined) return undefined;
  return outcomeIndex === 1 ? ['0', units] : [units, '0'];
}

/** Cuts the digits of the number: multiplying would turn 8.2 shares into 8199999 units. */
function toBaseUnits(shares: number): string | undefined {
  const text = shares > 0 ? legacyNumberToDecimalString(shares) : null;
  if (text === null) return undefined;
  const [whole, fraction = ''] = text.split('.');
  return String(BigInt(whole + fraction.slice(0, SHARE_DECIMALS).padEnd(SHARE_DECIMALS, '0')));
}

/** Two presses share one read. With its own slow read, the second could start after the first has been paid. */
const reads = new Map<string, Promise<bigint>>();

/** 0 when the chain cannot be read. */
function readShares(holder: string, tokenId: string): Promise<bigint> {
  const key = `${holder}/${tokenId}`;
  const read =
    reads.get(key) ??
    import('@/core/chains/evm/PolygonService')
      .then(({ polygonService }) => polygonService.getOutcomeShares(holder, tokenId))
      .catch(() => 0n)
      .finally(() => reads.delete(key));
  reads.set(key, read);
  return read;
}

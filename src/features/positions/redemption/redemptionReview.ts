import { readTokenCall } from '@/core/chains/evm/readTokenCall';
import { getShareKind, POLYMARKET_CONTRACTS } from '@/core/chains/venue/polymarket';
import type { VenueWalletCall } from '@/core/chains/venue/walletCalls';
import {
  describeCall,
  isOwnConversion,
  isVenueApproval,
  isVenueContract,
  type ReviewedCalls,
} from '@/core/chains/venue/walletReviews';
import { PREDICTION_CONDITION_SETTLEMENT_MANIFEST } from '@/core/predictions/accounts/accountOperations';
import { ROUNDING } from '@/core/wallet/signing/costRoom';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import type { PositionRedemptionParams } from './redemptionParams';

/** redeemPositions(address collateral, bytes32 parentCollectionId, bytes32 conditionId, uint256[] indexSets) */
const REDEEM_OUTCOMES = '0x01b7037c';
/** redeemPositions(bytes32 conditionId, uint256[] amounts) */
const REDEEM_AMOUNTS = '0xdbeccb23';
/** redeem(bytes31 condition, uint256 outcome, uint256 amount), for shares of version 2. */
const REDEEM_SHARES = '0xd217a3cc';
/** By the selector, the word that names the market. */
const MARKET_PLACE: Readonly<Record<string, number>> = {
  [REDEEM_OUTCOMES]: 2,
  [REDEEM_AMOUNTS]: 0,
  [REDEEM_SHARES]: 0,
};
/** setApprovalForAll(address operator, bool approved) */
const ALLOW_SHARES = '0xa22cb465';
/** safeTransferFrom(address from, address to, uint256 id, uint256 amount, bytes data) */
const SEND_SHARES = '0xf242432a';

const REDEEMERS = [
  POLYMARKET_CONTRACTS.CONDITIONAL_TOKENS,
  POLYMARKET_CONTRACTS.CTF_COLLATERAL_ADAPTER,
  POLYMARKET_CONTRACTS.NEG_RISK_CTF_COLLATERAL_ADAPTER,
  POLYMARKET_CONTRACTS.NEG_RISK_ADAPTER,
  PREDICTION_CONDITION_SETTLEMENT_MANIFEST.collateralAdapterAddress,
  PREDICTION_CONDITION_SETTLEMENT_MANIFEST.negRiskCollateralAdapterAddress,
];

/** Nobody has seen the fee before: whatever the backend says, people pay no more of their winnings. */
const HIGHEST_FEE = process.env.EXPO_PUBLIC_HIGHEST_COLLECTION_FEE || '1%';
const HIGHEST_SHARE = /^\d+(\.\d+)?%$/.test(HIGHEST_FEE) ? Number.parseFloat(HIGHEST_FEE) / 100 : 0;

/** Half dollars that a share pays: two, one where nobody was right, or none. The list may still have an earlier price. */
function countHalfDollars({ shareBalance, amount = shareBalance }: PositionRedemptionParams): bigint {
  return shareBalance > 0 ? BigInt(Math.min(Math.round((2 * amount) / shareBalance), 2)) : 0n;
}

/** Only limits are written so: nothing of it is signed. */
const toUnits = (shares: string | number): bigint => BigInt(Math.ceil(Number(shares) * 1e6));

const words = (...values: readonly (string | number | bigint)[]): string =>
  values.map((value) => BigInt(value).toString(16).padStart(64, '0')).join('');

/**
 * The plain redemptions of a market, each also with the approval before it for its contract to take the shares. The owner
 * of a Safe may get no more than the hash of one to see.
 */
function plainRedemptions({ conditionId, tokenId, amounts }: PositionRedemptionParams): VenueWalletCall[][] {
  const market = BigInt(conditionId);
  if (isNewShare(tokenId)) {
    const byShares = amounts?.map((units, outcome) => `${REDEEM_SHARES}${words(market, outcome, units)}`);
    return withApproval(holderOf(tokenId), POLYMARKET_CONTRACTS.ROUTER, byShares ?? []);
  }
  const byOutcomes = [POLYMARKET_CONTRACTS.PUSD, POLYMARKET_CONTRACTS.USDCE].map(
    (collateral) => `${REDEEM_OUTCOMES}${words(collateral, 0, market, 128, 2, 1, 2)}`,
  );
  const byAmounts = amounts ? [`${REDEEM_AMOUNTS}${words(market, 64, 2, ...amounts)}`] : [];
  return REDEEMERS.flatMap((to) => withApproval(holderOf(tokenId), to, [...byOutcomes, ...byAmounts]));
}

function withApproval(holder: string, to: string, redemptions: readonly string[]): VenueWalletCall[][] {
  const approval = { to: holder, data: `${ALLOW_SHARES}${words(to, 1)}`, value: '0' };
  return redemptions.flatMap((data) => {
    const redeem = { to, data, value: '0' };
    return [[redeem], [approval, redeem]];
  });
}

const isNewShare = (tokenId: string): boolean => tokenId !== '' && getShareKind(tokenId) === 'version 2';

/** The contract that keeps such shares. */
const holderOf = (tokenId: string): string =>
  isNewShare(tokenId) ? POLYMARKET_CONTRACTS.POSITION_MANAGER : POLYMARKET_CONTRACTS.CONDITIONAL_TOKENS;

const word = (data: string, index: number): string => data.slice(10 + index * 64, 74 + index * 64);

/**
 * The redemption of this position. It pays the wallet itself, so that it can take more steps there: approvals for the
 * venue's contracts, and turning one kind of cash into the other. Only a fee may leave the wallet, a part of the shares or
 * of what they pay.
 */
export function redemptionOf(
  params: PositionRedemptionParams,
  wallet: string | null | undefined,
  fee: string | number = 0,
): ReviewedCalls {
  const { conditionId, tokenId, shareBalance, amounts } = params;
  const market = conditionId.replace(/^0x/i, '').toLowerCase();
  const asked = toUnits(fee);
  const worth = countHalfDollars(params);
  // What pays nothing costs no fee either.
  const highest = worth > 0n ? toUnits(shareBalance * HIGHEST_SHARE) + ROUNDING : 0n;

  function isRedemption({ to, value, data }: VenueWalletCall): boolean {
    const place = MARKET_PLACE[data.slice(0, 10)];
    return place !== undefined && isVenueContract(to) && BigInt(value) === 0n && word(data, place) === market;
  }
  /** Shares of version 2 are handed in by outcome and amount. No more than a fee may be left of them. */
  function redeemsAll({ data }: VenueWalletCall): boolean {
    if (!data.startsWith(REDEEM_SHARES) || !tokenId) return true;
    const held = amounts ? BigInt(amounts[Number(`0x${word(data, 1)}`)] ?? 0) : toUnits(shareBalance);
    const left = held - BigInt(`0x${word(data, 2)}`);
    return held > 0n && left >= -ROUNDING && left <= highest + ROUNDING;
  }
  /** `taken` is in cash, or in shares of the position; `shares` is what that is of them. */
  function readFee({ to, value, data }: VenueWalletCall): { taken: bigint; shares: bigint } | undefined {
    if (BigInt(value) > 0n) return undefined;
    if (sameEvmAddress(to, holderOf(tokenId)) && data.startsWith(SEND_SHARES)) {
      const taken = BigInt(`0x${word(data, 3)}`);
      return BigInt(`0x${word(data, 2)}`) === BigInt(tokenId) ? { taken, shares: taken } : undefined;
    }
    const isCash = [POLYMARKET_CONTRACTS.PUSD, POLYMARKET_CONTRACTS.USDCE].some((token) =>
      sameEvmAddress(to, token),
    );
    const call = readTokenCall(data);
    if (!isCash || call?.does !== 'transfer') return undefined;
    return { taken: call.amount, shares: (call.amount * 2n) / (worth || 2n) };
  }

  return {
    subject: 'redemption',
    wallet,
    known: /^0x[\da-f]{64}$/i.test(conditionId) ? plainRedemptions(params) : [],
    compare(calls) {
      const others = calls.filter(
        (call) => !isRedemption(call) && !isVenueApproval(call) && !isOwnConversion(call, wallet),
      );
      const fees = others.map(readFee);
      const add = (name: 'taken' | 'shares') => fees.reduce((sum, part) => sum + (part?.[name] ?? 0n), 0n);
      const paid = add('taken');
      return [
        !calls.some((call) => isRedemption(call) && redeemsAll(call)) && `no redemption of ${conditionId}`,
        ...others.map((call, index) => fees[index] === undefined && describeCall(call)),
        (paid > asked + ROUNDING || add('shares') > highest) && `a fee of ${paid} instead of ${asked}`,
      ];
    },
  };
}

/*
 * Turns the redemption of a decided market into an ordered list of encoded calls for a wallet to
 * make; it signs and sends nothing itself. The market's version picks the contract and the shape
 * of the call. The kind of fee decides whether its transfer goes before or after the redemption,
 * so the order of the returned array has to be kept.
 */
import { encodeFunctionData, erc20Abi, type Hex, parseAbi, zeroHash } from 'viem';
import { isVersion2 } from '../markets/catalogue/worldModel.ts';
import { PREDICTION_CASH } from '../tokens/catalogue.ts';
import { VENUE_CONTRACTS } from './contracts.ts';
import { CONDITIONAL_TOKENS } from './oldSafes.ts';
import type { Claim } from './redemptions.ts';
import type { VenueCall } from './safeTransactions.ts';

/** What the backend has people's trading wallets do for them. */

const ABI = parseAbi([
  'function setApprovalForAll(address operator, bool approved)',
  'function safeTransferFrom(address from, address to, uint256 tokenId, uint256 amount, bytes data)',
  'function redeemPositions(address collateral, bytes32 parent, bytes32 conditionId, uint256[] indexSets)',
  'function redeem(bytes31 condition, uint256 outcome, uint256 amount)',
]);
const COLLATERAL_ADAPTER = '0xADa100874d00e3331D00F2007a9c336a65009718';
const NEG_RISK_COLLATERAL_ADAPTER = '0xAdA200001000ef00D07553cEE7006808F895c6F1';

const callOf = (target: string, data: Hex): VenueCall => ({ target: target as Hex, value: '0', data });

const allowShares = (operator: Hex) =>
  callOf(
    CONDITIONAL_TOKENS,
    encodeFunctionData({ abi: ABI, functionName: 'setApprovalForAll', args: [operator, true] }),
  );

interface RedeemedMarket {
  conditionId: string;
  negRisk: boolean;
}

interface KeptShares {
  from: Hex;
  tokenId: string;
  units: bigint;
}

const FEE_WALLET: Hex = `0x${'fee'.padEnd(40, '0')}`;

/** The calls that hand in shares of a decided market. Those of version 2 name each outcome and its amount. */
function handIn({ conditionId, negRisk }: RedeemedMarket, parts: Claim['parts'], kept: bigint): VenueCall[] {
  if (isVersion2({ conditionId })) {
    // Dropping the last two hex digits turns the bytes32 id into the bytes31 that redeem takes.
    const condition = conditionId.slice(0, -2) as Hex;
    return parts.map(({ position, units }) => {
      // A fee in shares leaves the wallet first: of 1000 units with 30 kept, 970 are redeemed.
      const args = [condition, BigInt(position.place.outcome), units - kept] as const;
      const redeem = encodeFunctionData({ abi: ABI, functionName: 'redeem', args });
      return callOf(VENUE_CONTRACTS.router, redeem);
    });
  }
  const adapter = negRisk ? NEG_RISK_COLLATERAL_ADAPTER : COLLATERAL_ADAPTER;
  // Index sets are bit masks: 1 is the first outcome, 2 the second. This call has no field for an
  // amount, so parts and kept play no role here.
  const args = [PREDICTION_CASH as Hex, zeroHash, conditionId as Hex, [1n, 2n]] as const;
  const redeem = encodeFunctionData({ abi: ABI, functionName: 'redeemPositions', args });
  // The adapter can't move the wallet's shares until the approval is in place.
  return [allowShares(adapter), callOf(adapter, redeem)];
}

/** Hands in the shares of a decided market. A fee, cash in base units or some of the shares, goes to whoever has prepared it. */
export function redemptionOf(
  market: RedeemedMarket,
  fee: bigint | KeptShares,
  parts: Claim['parts'] = [],
): VenueCall[] {
  const calls = handIn(market, parts, typeof fee === 'object' ? fee.units : 0n);
  if (typeof fee === 'object') {
    const { from, tokenId, units } = fee;
    const sent = [from, FEE_WALLET, BigInt(tokenId), units, '0x'] as const;
    const give = encodeFunctionData({ abi: ABI, functionName: 'safeTransferFrom', args: sent });
    // The fee's shares must go out before the redemption uses them up.
    return [
      callOf(isVersion2(market) ? VENUE_CONTRACTS.positionManager : CONDITIONAL_TOKENS, give),
      ...calls,
    ];
  }
  const pay = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [FEE_WALLET, fee] });
  // Cash goes last, so that the proceeds can cover it. A fee of zero adds no transfer.
  return fee > 0n ? [...calls, callOf(PREDICTION_CASH, pay)] : calls;
}

import { encodeFunctionData, erc20Abi, type Hex, maxUint256, parseAbi, zeroHash } from 'viem';
import { PREDICTION_CASH } from '../tokens/catalogue.ts';
import { CONDITIONAL_TOKENS } from './oldSafes.ts';
import type { VenueCall } from './safeTransactions.ts';
import { CTF_EXCHANGE, NEG_RISK_EXCHANGE } from './venueSigning.ts';

/** What the backend has people's trading wallets do for them. */

const ABI = parseAbi([
  'function setApprovalForAll(address operator, bool approved)',
  'function redeemPositions(address collateral, bytes32 parent, bytes32 conditionId, uint256[] indexSets)',
]);
const COLLATERAL_ADAPTER = '0xADa100874d00e3331D00F2007a9c336a65009718';
const NEG_RISK_COLLATERAL_ADAPTER = '0xAdA200001000ef00D07553cEE7006808F895c6F1';

const callOf = (target: string, data: Hex): VenueCall => ({ target: target as Hex, value: '0', data });

const allowShares = (operator: Hex) =>
  callOf(
    CONDITIONAL_TOKENS,
    encodeFunctionData({ abi: ABI, functionName: 'setApprovalForAll', args: [operator, true] }),
  );

/** Everything that trading needs approved: the exchanges may take the wallet's cash and its shares. */
export const APPROVALS: readonly VenueCall[] = ([CTF_EXCHANGE, NEG_RISK_EXCHANGE] as const).flatMap(
  (exchange) => [
    callOf(
      PREDICTION_CASH,
      encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [exchange, maxUint256] }),
    ),
    allowShares(exchange),
  ],
);

interface RedeemedMarket {
  conditionId: string;
  negRisk: boolean;
}

/** Hands in the shares of a decided market. A fee, in base units, goes to whoever has prepared it. */
export function redemptionOf({ conditionId, negRisk }: RedeemedMarket, fee: bigint): VenueCall[] {
  const adapter = negRisk ? NEG_RISK_COLLATERAL_ADAPTER : COLLATERAL_ADAPTER;
  const args = [PREDICTION_CASH as Hex, zeroHash, conditionId as Hex, [1n, 2n]] as const;
  const redeem = encodeFunctionData({ abi: ABI, functionName: 'redeemPositions', args });
  const pay = (to: Hex) => encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [to, fee] });
  return [
    allowShares(adapter),
    callOf(adapter, redeem),
    ...(fee > 0n ? [callOf(PREDICTION_CASH, pay(`0x${'fee'.padEnd(40, '0')}`))] : []),
  ];
}

import { formatUnits, parseUnits } from 'viem';
import { createRepeats, notFound, stableId } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { balanceOf, mint } from '../chains/ledger.ts';
import { type ListedToken, tokenPrice } from '../tokens/catalogue.ts';
import { assetNameOf, credit, predictionCash } from './holdings.ts';

/** How long after its arrival a payment reaches each stage. */
const STAGES: readonly [status: string, after: number][] = [
  ['detected', 0],
  ['confirmed_origin', 3000],
  ['processing', 6000],
  ['submitted_destination', 9000],
  ['completed', 12_000],
];

export interface Intent {
  id: string;
  ownerId: string;
  token: ListedToken;
  purpose: string;
  amountFormatted?: string;
  routeId: string;
  depositAddress: string;
  createdAt: number;
}

export interface Transfer {
  id: string;
  routeId: string;
  amount: bigint;
  arrivedAt: number;
  isCredited: boolean;
}

export const deposits = defineState(() => ({
  intents: new Map<string, Intent>(),
  creations: createRepeats<Intent>(),
  transfers: [] as Transfer[],
}));

/** Somebody pays into a deposit address. The amount is in whole tokens. */
export function payInto(sandbox: Sandbox, address: string, amount: string): boolean {
  const { intents } = deposits(sandbox);
  const token = [...intents.values()].find(({ depositAddress }) => depositAddress === address)?.token;
  if (!token) return false;
  mint(sandbox, token.chainID, address, assetNameOf(token), parseUnits(amount, token.decimals));
  settleArrivals(sandbox);
  return true;
}

export const stageOf = (sandbox: Sandbox, { arrivedAt }: Transfer): string =>
  STAGES.findLast(([, after]) => sandbox.now() - arrivedAt >= after)?.[0] ?? 'detected';

/** Notices what has arrived on the chains, whoever sent it, and credits what has gone all its way. */
export function settleArrivals(sandbox: Sandbox): void {
  const { intents, transfers } = deposits(sandbox);
  for (const { token, depositAddress, routeId } of intents.values()) {
    const amount = balanceOf(sandbox, token.chainID, depositAddress, assetNameOf(token));
    if (amount === 0n) continue;
    mint(sandbox, token.chainID, depositAddress, assetNameOf(token), -amount);
    const id = stableId('deposit transfer', transfers.length);
    transfers.push({ id, routeId, amount, arrivedAt: sandbox.now(), isCredited: false });
  }
  for (const transfer of transfers) {
    if (transfer.isCredited || stageOf(sandbox, transfer) !== 'completed') continue;
    transfer.isCredited = true;
    const intent = [...intents.values()].find(({ routeId }) => routeId === transfer.routeId);
    if (!intent) continue;
    const dollars =
      Number(formatUnits(transfer.amount, intent.token.decimals)) * tokenPrice(intent.token, sandbox.now());
    credit(sandbox, intent.ownerId, predictionCash(), BigInt(Math.floor(dollars * 1e6)));
  }
}

/** The person's intent, to whose address purchases with ordinary money are paid out. */
export function depositIntentOf(sandbox: Sandbox, ownerId: string, intentId: string): Intent {
  const intent = deposits(sandbox).intents.get(intentId);
  if (intent?.ownerId !== ownerId) throw notFound('This deposit');
  return intent;
}

import { formatUnits, parseUnits } from 'viem';
import { createRepeats, notFound, stableId } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { balanceOf, mint } from '../chains/ledger.ts';
import { recordDeed } from '../season/missions.ts';
import { baseUsdc, tokenPrice } from '../tokens/catalogue.ts';
import { type DepositRoute, isDirect } from './depositRoutes.ts';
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
  route: DepositRoute;
  purpose: string;
  /** The announced amount in base units. A route that needs one takes no other. */
  amount?: bigint;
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
  /** It ends as failed, and is never credited. */
  fails: boolean;
  /** It never ends. */
  isStuck: boolean;
}

export const DEPOSIT_MISHAPS = [
  // Of money that is paid in from now on, or has not been noticed yet.
  'fails',
  'stuck',
  'delayed',
  'unattributed',
  // Of the answers about an intent.
  'other-person',
  'other-network',
  'other-destination',
  'malformed-address',
  'changed-address',
] as const;

export type DepositMishap = (typeof DEPOSIT_MISHAPS)[number];

export const deposits = defineState(() => ({
  intents: new Map<string, Intent>(),
  creations: createRepeats<Intent>(),
  transfers: [] as Transfer[],
  /** What lies at addresses on chains that are not simulated. */
  elsewhere: new Map<string, bigint>(),
  mishap: undefined as DepositMishap | undefined,
}));

/** What goes wrong with deposits from now on; nothing without a mishap. */
export function steerDeposits(sandbox: Sandbox, mishap?: DepositMishap): void {
  deposits(sandbox).mishap = mishap;
  settleArrivals(sandbox);
}

/** Somebody pays into a deposit address. The amount is in whole tokens. */
export function payInto(sandbox: Sandbox, address: string, amount: string): boolean {
  const { intents, elsewhere } = deposits(sandbox);
  // A person's own wallet takes every token: the one asked for last is meant.
  const intent = [...intents.values()].findLast(({ depositAddress }) => depositAddress === address);
  if (!intent) return false;
  const { token, decimals } = intent.route;
  const units = parseUnits(amount, decimals);
  if (!token) elsewhere.set(address, (elsewhere.get(address) ?? 0n) + units);
  else if (isDirect(intent.route)) {
    credit(sandbox, intent.ownerId, token, units);
    recordDeed(sandbox, intent.ownerId, 'deposit', Number(amount) * tokenPrice(token, sandbox.now()));
  } else mint(sandbox, token.chainID, address, assetNameOf(token), units);
  settleArrivals(sandbox);
  return true;
}

export function stageOf(sandbox: Sandbox, { arrivedAt, fails, isStuck }: Transfer): string {
  const stages = isStuck ? STAGES.slice(0, -1) : STAGES;
  const stage = stages.findLast(([, after]) => sandbox.now() - arrivedAt >= after)?.[0] ?? 'detected';
  return fails && stage === 'completed' ? 'failed' : stage;
}

/** When the payment reaches its end. */
export const endOf = ({ arrivedAt }: Transfer): number => arrivedAt + 12_000;

/** What lies at the address of a watched route and has not been noticed yet. */
export function unnoticedAt(sandbox: Sandbox, { route, depositAddress }: Intent): bigint {
  if (isDirect(route)) return 0n;
  const { token } = route;
  if (!token) return deposits(sandbox).elsewhere.get(depositAddress) ?? 0n;
  return balanceOf(sandbox, token.chainID, depositAddress, assetNameOf(token));
}

/** Notices what has arrived on the chains, whoever sent it, and credits what has gone all its way. */
export function settleArrivals(sandbox: Sandbox): void {
  const { intents, transfers, mishap } = deposits(sandbox);
  if (mishap !== 'delayed' && mishap !== 'unattributed') {
    for (const intent of intents.values()) notice(sandbox, intent);
  }
  for (const transfer of transfers) {
    if (transfer.isCredited || stageOf(sandbox, transfer) !== 'completed') continue;
    transfer.isCredited = true;
    const intent = [...intents.values()].find(({ routeId }) => routeId === transfer.routeId);
    if (!intent) continue;
    const { decimals, destination } = intent.route;
    const dollars = Number(formatUnits(transfer.amount, decimals)) * tokenPrice(intent.route, sandbox.now());
    const received = destination === 'crypto' ? baseUsdc() : predictionCash();
    credit(sandbox, intent.ownerId, received, BigInt(Math.floor(dollars * 1e6)));
    recordDeed(sandbox, intent.ownerId, 'deposit', dollars);
  }
}

function notice(sandbox: Sandbox, intent: Intent): void {
  const amount = unnoticedAt(sandbox, intent);
  if (amount === 0n) return;
  const { transfers, elsewhere, mishap } = deposits(sandbox);
  const { route, depositAddress, routeId } = intent;
  const isServed = transfers.some((transfer) => transfer.routeId === routeId);
  if (route.token) mint(sandbox, route.token.chainID, depositAddress, assetNameOf(route.token), -amount);
  else elsewhere.delete(depositAddress);
  transfers.push({
    id: stableId('deposit transfer', transfers.length),
    routeId,
    amount,
    arrivedAt: sandbox.now(),
    isCredited: false,
    fails: mishap === 'fails' || (route.requiresAmount && (amount !== intent.amount || isServed)),
    isStuck: mishap === 'stuck',
  });
}

/** The person's intent, to whose address purchases with ordinary money are paid out. */
export function depositIntentOf(sandbox: Sandbox, ownerId: string, intentId: string): Intent {
  const intent = deposits(sandbox).intents.get(intentId);
  if (intent?.ownerId !== ownerId) throw notFound('This deposit');
  return intent;
}

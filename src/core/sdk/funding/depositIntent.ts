import * as v from 'valibot';
import { isRecord, type UnknownRecord } from '@/core/records';
import { maybe } from '@/core/schemas';

export const DEPOSIT_CHOICES = {
  destination: ['crypto', 'perps', 'polymarket'],
  assetKind: ['cash', 'position'],
  provider: [
    'native-wallet',
    'polymarket-bridge',
    'polymarket-direct',
    'relay-deposit-address',
    'hyperliquid-bridge2',
  ],
  originAddressFamily: ['evm', 'svm', 'btc', 'tvm', 'tron'],
  status: [
    'waiting',
    'detected',
    'confirmed_origin',
    'processing',
    'submitted_destination',
    'completed',
    'failed',
  ],
  recordKind: ['address', 'transfer', 'attempt'],
} as const;

type Choice<Field extends keyof typeof DEPOSIT_CHOICES> = (typeof DEPOSIT_CHOICES)[Field][number];

const TEXTS = [
  'id',
  'userId',
  'assetSymbol',
  'assetName',
  'originChainId',
  'originNetworkName',
  'originCurrency',
  'depositAddress',
  'destinationAddress',
] as const;

const Text = maybe(v.string());

/** What a deposit can do without. A damaged one is left out. */
const Extras = v.object({
  purpose: Text,
  originTokenContract: Text,
  /** Whole tokens, as decimal text. */
  amountFormatted: Text,
  completedAt: Text,
  failedAt: Text,
  statusChangedAt: Text,
  suppressCompletionNotice: maybe(v.boolean()),
  childRefs: maybe(
    v.looseObject({ bridge: v.optional(v.looseObject({ createdTimeMs: v.optional(v.number()) })) }),
  ),
});

/** One expected deposit: where the person pays into, where it will be credited, and how far it is. */
export interface DepositIntent extends Record<(typeof TEXTS)[number], string>, v.InferOutput<typeof Extras> {
  destination: Choice<'destination'>;
  assetKind: Choice<'assetKind'>;
  provider: Choice<'provider'>;
  originAddressFamily: Choice<'originAddressFamily'>;
  originDecimals: number;
  status: Choice<'status'>;
  warnings: string[];
  createdAt: string;
  updatedAt: string;
  recordKind?: Choice<'recordKind'>;
  /** Base units. */
  amount?: string;
  routeId?: string;
}

/** How closely a deposit address is being watched. */
export interface DepositRoute {
  id: string;
  monitoring: 'watching' | 'delayed';
  nextCheckAt: string;
  lastCheckedAt?: string;
  /** Deposits seen on the route that belong to no known intent. */
  unattributedCount: number;
}

export interface DepositIntentStatus {
  intent: DepositIntent;
  status: DepositIntent['status'];
  route?: DepositRoute;
  transfers?: DepositIntent[];
  [field: string]: unknown;
}

const isText = (value: unknown): value is string => typeof value === 'string' && value.trim() !== '';
const isDateTime = (value: unknown) => typeof value === 'string' && !Number.isNaN(Date.parse(value));
const isChoice = (field: keyof typeof DEPOSIT_CHOICES, value: unknown) =>
  (DEPOSIT_CHOICES[field] as readonly unknown[]).includes(value);

function isDepositIntent(value: unknown): value is DepositIntent & UnknownRecord {
  return (
    isRecord(value) &&
    TEXTS.every((field) => isText(value[field])) &&
    (['destination', 'assetKind', 'provider', 'originAddressFamily', 'status'] as const).every((field) =>
      isChoice(field, value[field]),
    ) &&
    Number.isInteger(value.originDecimals) &&
    Number(value.originDecimals) >= 0 &&
    Number(value.originDecimals) <= 36 &&
    Array.isArray(value.warnings) &&
    value.warnings.every((warning) => typeof warning === 'string') &&
    isDateTime(value.createdAt) &&
    isDateTime(value.updatedAt) &&
    (value.recordKind === undefined || isChoice('recordKind', value.recordKind)) &&
    (value.amount === undefined || (typeof value.amount === 'string' && /^\d+$/.test(value.amount)))
  );
}

/** The intent, once every field that tells people where to send money has been checked. */
export function parseDepositIntent(value: unknown): DepositIntent {
  if (!isDepositIntent(value)) throw new Error('Invalid deposit response');
  return { ...value, ...v.parse(Extras, value) };
}

export function parseDepositIntents(value: unknown): DepositIntent[] {
  if (!Array.isArray(value)) throw new Error('Invalid deposit list');
  return value.map(parseDepositIntent);
}

/** A status answer that belongs, with all its receipts, to the intent that was asked for. */
export function parseDepositIntentStatus(body: unknown, intentId: string): DepositIntentStatus {
  const answer = isRecord(body) ? body : {};
  const intent = parseDepositIntent(answer.intent);
  if (intent.id !== intentId || answer.status !== intent.status) {
    throw new Error('Deposit status does not match this request');
  }
  if (answer.route !== undefined && !isRouteOf(intent, answer.route)) {
    throw new Error('Invalid deposit monitoring response');
  }
  if (answer.transfers === undefined) return { ...answer, intent, status: intent.status };
  if (!Array.isArray(answer.transfers)) throw new Error('Invalid deposit receipts');
  const transfers = answer.transfers.map(parseDepositIntent);
  if (!transfers.every((transfer) => isReceiptOf(intent, transfer))) {
    throw new Error('Deposit receipts do not belong to this route');
  }
  return { ...answer, intent, status: intent.status, transfers };
}

function isRouteOf(intent: DepositIntent, route: unknown): boolean {
  return (
    isRecord(route) &&
    typeof route.id === 'string' &&
    route.id === intent.routeId &&
    (route.monitoring === 'watching' || route.monitoring === 'delayed') &&
    isDateTime(route.nextCheckAt) &&
    (route.lastCheckedAt === undefined || isDateTime(route.lastCheckedAt)) &&
    Number.isInteger(route.unattributedCount) &&
    Number(route.unattributedCount) >= 0
  );
}

function isReceiptOf(intent: DepositIntent, transfer: DepositIntent): boolean {
  const lower = (text: string) => text.toLowerCase();
  // Letter case carries no meaning in hex addresses; elsewhere it tells two addresses apart.
  const isHex = /^0x/i.test(transfer.depositAddress);
  return (
    transfer.recordKind === 'transfer' &&
    transfer.routeId === intent.routeId &&
    transfer.userId === intent.userId &&
    (isHex
      ? lower(transfer.depositAddress) === lower(intent.depositAddress)
      : transfer.depositAddress === intent.depositAddress) &&
    lower(transfer.destinationAddress) === lower(intent.destinationAddress)
  );
}

import * as v from 'valibot';
import { isRecord, readRecord, type UnknownRecord } from '@/core/records';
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

const MaybeText = maybe(v.string());

/** What a deposit can do without. A damaged one is left out. */
const Extras = v.object({
  purpose: MaybeText,
  originTokenContract: MaybeText,
  /** Whole tokens, as decimal text. */
  amountFormatted: MaybeText,
  completedAt: MaybeText,
  failedAt: MaybeText,
  statusChangedAt: MaybeText,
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

/** A field that is null has nothing to say, like one that is missing. */
const readFields = (value: unknown): UnknownRecord =>
  Object.fromEntries(Object.entries(readRecord(value) ?? {}).filter(([, field]) => field !== null));

function findDepositIntent(value: unknown): DepositIntent | undefined {
  const { assetSymbol, assetName, warnings = [], ...others } = readFields(value);
  const intent = { ...others, assetSymbol, assetName: isText(assetName) ? assetName : assetSymbol, warnings };
  return isDepositIntent(intent) ? { ...intent, ...v.parse(Extras, intent) } : undefined;
}

/** The intent, once every field that tells people where to send money has been checked. */
export function parseDepositIntent(value: unknown): DepositIntent {
  const intent = findDepositIntent(value);
  if (!intent) throw new Error('Invalid deposit response');
  return intent;
}

/** Without those that cannot be read. When that is all of them, nothing is known. */
export function parseDepositIntents(value: unknown): DepositIntent[] {
  if (!Array.isArray(value)) throw new Error('Invalid deposit list');
  const intents = value.flatMap((one) => findDepositIntent(one) ?? []);
  if (intents.length === 0 && value.length > 0) throw new Error('Invalid deposit response');
  return intents;
}

/** A status answer that belongs, with all its receipts, to the intent that was asked for. */
export function parseDepositIntentStatus(body: unknown, intentId: string): DepositIntentStatus {
  const answer = readFields(body);
  const intent = parseDepositIntent(answer.intent);
  if (intent.id !== intentId || answer.status !== intent.status) {
    throw new Error('Deposit status does not match this request');
  }
  const route = answer.route === undefined ? undefined : readFields(answer.route);
  if (route && !isRouteOf(intent, route)) throw new Error('Invalid deposit monitoring response');
  const status = { ...answer, ...(route && { route }), intent, status: intent.status };
  if (answer.transfers === undefined) return status;
  if (!Array.isArray(answer.transfers)) throw new Error('Invalid deposit receipts');
  const transfers = parseDepositIntents(answer.transfers);
  if (!transfers.every((transfer) => isReceiptOf(intent, transfer))) {
    throw new Error('Deposit receipts do not belong to this route');
  }
  return { ...status, transfers };
}

function isRouteOf(intent: DepositIntent, route: UnknownRecord): route is UnknownRecord & DepositRoute {
  return (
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

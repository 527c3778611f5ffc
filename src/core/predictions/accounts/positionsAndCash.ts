/*
 * Reads positions, sends signed approvals and reads the cash for predictions. Positions and
 * approvals hand on the server's answer as unknown, whereas cash has to pass `parsePredictionCash`
 * before anyone sees it. That check accepts amounts as decimal texts, gives numbers one chance to
 * be written out as such, and throws otherwise. The getters at the end pick the Polymarket pocket
 * out of cash that has been checked.
 */
import * as v from 'valibot';
import { predictionsPaths } from '@/core/backendPaths';
import { legacyNumberToDecimalString } from '@/core/chains/decimalAmounts';
import { isRecord } from '@/core/records';
import { joined } from '../transport/address';
import { invalidExecutionError } from '../transport/errors';
import type { PredictionsTransport } from '../transport/PredictionsTransport';
import { isFilled, isNullOr, isOneOf, isText } from '../transport/textForms';

export interface PredictionCashPocket {
  pocket: 'polymarket_managed_pusd' | 'hyperliquid_owner_usdc';
  /**
   * Null says that the amount is not known, which differs from '0'. The reserved and pending
   * amounts have no such way out and must be present.
   */
  availableUsd: string | null;
  reservedUsd: string;
  pendingUsd: string;
  state: 'complete' | 'partial' | 'unavailable';
  /**
   * Null or a text that is not empty; its form as a time is not checked.
   */
  observedAt: string | null;
}

/** What the person can spend on predictions, from all pockets together. */
export interface PredictionCash {
  version: 'prediction-cash-v1';
  nominalTotalUsd: string | null;
  availableTotalUsd: string | null;
  reservedTotalUsd: string;
  pendingTotalUsd: string;
  pockets: PredictionCashPocket[];
}

interface PositionsOptions {
  limit?: number;
  offset?: number;
  sortBy?: string;
  sortDirection?: string;
  sizeThreshold?: number;
  includeArchived?: boolean;
}

export interface ComboPositionsOptions {
  address?: string;
  /** Stands in where no `address` is given. */
  user?: string;
  status?: string | readonly string[];
  sort?: string;
  marketIds?: readonly string[];
  limit?: number;
  offset?: number;
  cursor?: string;
  updatedAfter?: string | number;
  updatedBefore?: string | number;
}

interface MarketPositionsOptions {
  market?: string;
  user?: string;
  status?: string;
  sortBy?: string;
  sortDirection?: string;
  limit?: number;
  offset?: number;
}

/** Signed token approvals; nonce and deadline travel as texts. */
export interface ExecuteApprovalsRequest {
  signature: string;
  address: string;
  proxyAddress?: string;
  nonce?: string;
  deadline?: string;
  walletType?: string;
  platform?: string;
  preparationId?: string;
}

/**
 * Two minutes, given to the approval request alone; the other requests here set no timeout of
 * their own.
 */
const APPROVAL_TIMEOUT_MS = 120_000;

export const positionOperations = (api: PredictionsTransport) => ({
  getPositions(platform: string, address: string, options: PositionsOptions = {}): Promise<unknown> {
    const { limit, offset, sortBy, sortDirection, sizeThreshold, includeArchived } = options;
    // Members left out stay undefined here and do not reach the address, so the server's own
    // defaults apply.
    const query = {
      platform,
      address,
      limit,
      offset,
      sortBy,
      sortDirection,
      sizeThreshold,
      includeArchived,
    };
    return api.request('GET', '/predictions/positions', { query });
  },

  getComboPositions(options: ComboPositionsOptions = {}): Promise<unknown> {
    const { sort, limit, offset, cursor, updatedAfter, updatedBefore } = options;
    // `??` falls back to `user` for a missing address, but not for an empty one.
    const query = {
      address: options.address ?? options.user,
      status: joined(options.status),
      sort,
      marketIds: joined(options.marketIds),
      limit,
      offset,
      cursor,
      updatedAfter,
      updatedBefore,
    };
    return api.request('GET', '/predictions/combos/positions', { query });
  },

  getMarketPositions(options: MarketPositionsOptions = {}): Promise<unknown> {
    const { market, user, status, sortBy, sortDirection, limit, offset } = options;
    const query = { market, user, status, sortBy, sortDirection, limit, offset };
    return api.request('GET', '/predictions/polymarket/markets/positions', { query });
  },

  /** The same signed approval always has the same key, so that trying again cannot approve twice. */
  executeApprovals(body: ExecuteApprovalsRequest, idempotencyKey?: string): Promise<unknown> {
    // All three are needed to tell one approval from another. Proxy `0xABC` with nonce '0' and
    // deadline '99' gives `approval:0xabc:0:99`; lower case makes two spellings of an address one
    // key. The nonce '0' counts as present because it is a text, not a number.
    const { proxyAddress, nonce, deadline } = body;
    const derivedKey =
      proxyAddress && nonce && deadline
        ? `approval:${proxyAddress.toLowerCase()}:${nonce}:${deadline}`
        : undefined;
    // The caller's key comes first; an empty one counts as none and gives way to the derived key.
    // With neither, the request goes out without a key.
    return api.request('POST', '/predictions/approvals/execute', {
      body,
      timeoutMs: APPROVAL_TIMEOUT_MS,
      idempotencyKey: idempotencyKey || derivedKey,
    });
  },

  async getPredictionCash({ signal }: { signal?: AbortSignal } = {}): Promise<PredictionCash> {
    return parsePredictionCash(await api.request('GET', predictionsPaths.cash, { signal }));
  },

  parsePredictionCash,
});

/** A balance that cannot be read for certain is no balance, never zero. */
export function parsePredictionCash(value: unknown): PredictionCash {
  // Good cash is returned as the same object. Anything else is written out into a copy and checked
  // once more, so that conversion can mend numbers but not excuse other faults.
  const cash = isPredictionCash(value) ? value : writeOut(value);
  if (!isPredictionCash(cash)) throw invalidExecutionError();
  return cash;
}

/** With amounts as texts. They are only shown, so that a number says them as well. */
function writeOut(value: unknown): unknown {
  // Goes down through lists and records, which is how the amounts inside `pockets` are reached.
  if (Array.isArray(value)) return value.map(writeOut);
  if (!isRecord(value)) return value;
  // The ending `Usd` marks an amount: `availableUsd: 12.5` becomes '12.5', while `places: 6` stays
  // a number. A new amount under another ending would not be converted.
  return Object.fromEntries(
    Object.entries(value).map(([name, one]) => [
      name,
      typeof one === 'number' && name.endsWith('Usd') ? legacyNumberToDecimalString(one) : writeOut(one),
    ]),
  );
}

/** The same for a copy that the device keeps. */
export const KeptPredictionCash = v.custom<PredictionCash>((value) => isPredictionCash(value));

/**
 * Plain decimals without sign, exponent or leading zeros: '0', '12.5' and '0.0000001' pass; '-1',
 * '1e-7', '01' and '.5' do not.
 */
const isAmount = (value: unknown) => isText(value) && /^(0|[1-9]\d*)(\.\d+)?$/.test(value);

/**
 * Further members are let through unread. An empty list of pockets passes, but a single bad pocket
 * refuses the whole cash.
 */
function isPredictionCash(value: unknown): value is PredictionCash {
  return (
    isRecord(value) &&
    value.version === 'prediction-cash-v1' &&
    isNullOr(value.nominalTotalUsd, isAmount) &&
    isNullOr(value.availableTotalUsd, isAmount) &&
    isAmount(value.reservedTotalUsd) &&
    isAmount(value.pendingTotalUsd) &&
    Array.isArray(value.pockets) &&
    value.pockets.every(isPocket)
  );
}

/**
 * The names listed here repeat those of `PredictionCashPocket`; a pocket or state added to the
 * type alone would still be refused.
 */
function isPocket(value: unknown): boolean {
  return (
    isRecord(value) &&
    isOneOf(value.pocket, ['polymarket_managed_pusd', 'hyperliquid_owner_usdc']) &&
    isNullOr(value.availableUsd, isAmount) &&
    isAmount(value.reservedUsd) &&
    isAmount(value.pendingUsd) &&
    isOneOf(value.state, ['complete', 'partial', 'unavailable']) &&
    isNullOr(value.observedAt, isFilled)
  );
}

/**
 * Takes the first match, and gives undefined while there is no cash or no such pocket.
 */
const getVenuePocket = (cash: PredictionCash | undefined) =>
  cash?.pockets.find(({ pocket }) => pocket === 'polymarket_managed_pusd');

/**
 * Undefined covers cash not loaded, a missing pocket and an amount of null alike. Callers must not
 * show it as zero.
 */
export const getVenueCash = (cash: PredictionCash | undefined): string | undefined =>
  getVenuePocket(cash)?.availableUsd ?? undefined;

/** What orders hold of the cash on Polymarket. */
export const getVenueCashInOrders = (cash: PredictionCash | undefined): string | undefined =>
  getVenuePocket(cash)?.reservedUsd;

/** Prices a little above what the network asks, so that a transaction does not get stuck when prices rise. */

export interface GasOptions {
  /** Milliseconds between two looks for a receipt. */
  pollingInterval: number;
  gasBumpNumerator: bigint;
  gasBumpDenominator: bigint;
  /** The most that is put on top, in wei. */
  maxAdditionalGas: bigint;
  /** Floors, in wei. */
  minGasPrice: bigint;
  minPriorityFee: bigint;
}

/** What the network asks at the moment; null for what it does not say. */
export interface FeeData {
  gasPrice: bigint | null;
  maxFeePerGas: bigint | null;
  maxPriorityFeePerGas: bigint | null;
}

export const NO_FEE_DATA: FeeData = { gasPrice: null, maxFeePerGas: null, maxPriorityFeePerGas: null };

/** Of two answers, the lower one for each part. What one of them does not say, the other does. */
export const lowerFees = (one: FeeData, other: FeeData): FeeData => ({
  gasPrice: lower(one.gasPrice, other.gasPrice),
  maxFeePerGas: lower(one.maxFeePerGas, other.maxFeePerGas),
  maxPriorityFeePerGas: lower(one.maxPriorityFeePerGas, other.maxPriorityFeePerGas),
});

const lower = (a: bigint | null, b: bigint | null): bigint | null =>
  a === null || (b !== null && b < a) ? b : a;

/** Wei as a number, a big integer, decimal text or 0x text. */
export type Quantity = bigint | number | string | null | undefined;

export interface RequestedFees {
  gasPrice?: Quantity;
  maxFeePerGas?: Quantity;
  maxPriorityFeePerGas?: Quantity;
}

type FeeOverrides = { gasPrice: bigint } | { maxPriorityFeePerGas: bigint; maxFeePerGas: bigint };

export interface GasStrategy {
  overrides: FeeOverrides;
  /** The most that one unit of gas can cost. */
  effectiveGasPrice: bigint;
}

/** Reads a whole number in any of its forms; null for nothing and for what is none. */
export function parseQuantity(value: unknown): bigint | null {
  if (value === null || value === undefined) return null;
  if (typeof value === 'bigint') return value;
  if (typeof value === 'number') return Number.isFinite(value) ? BigInt(Math.trunc(value)) : null;
  const text = String(value).trim();
  return /^(0x[\da-f]+|[+-]?\d+)$/i.test(text) ? BigInt(text.replace(/^\+/, '')) : null;
}

type BumpOptions = Pick<GasOptions, 'gasBumpNumerator' | 'gasBumpDenominator' | 'maxAdditionalGas'>;

export function bump(value: bigint | null | undefined, floor: bigint, options: BumpOptions): bigint {
  if (!value || value <= 0n) return floor;
  const { gasBumpNumerator, gasBumpDenominator, maxAdditionalGas } = options;
  const raised = (value * gasBumpNumerator + gasBumpDenominator - 1n) / gasBumpDenominator;
  const limit = value + maxAdditionalGas;
  return larger(raised < limit ? raised : limit, floor);
}

/** A request's own fees count more than the network's. Without both caps the transaction is priced the old way. */
export function buildGasStrategy(
  network: FeeData,
  request: RequestedFees,
  options: Omit<GasOptions, 'pollingInterval'>,
): GasStrategy {
  const maxFee = parseQuantity(request.maxFeePerGas) ?? network.maxFeePerGas;
  const priority = parseQuantity(request.maxPriorityFeePerGas) ?? network.maxPriorityFeePerGas;
  if (maxFee === null || priority === null) {
    const price = parseQuantity(request.gasPrice) ?? network.gasPrice ?? network.maxFeePerGas;
    const gasPrice = bump(price, options.minGasPrice, options);
    return { overrides: { gasPrice }, effectiveGasPrice: gasPrice };
  }
  const maxPriorityFeePerGas = bump(priority, options.minPriorityFee, options);
  const maxFeePerGas = bump(maxFee, maxPriorityFeePerGas, options);
  return { overrides: { maxPriorityFeePerGas, maxFeePerGas }, effectiveGasPrice: maxFeePerGas };
}

export const larger = (a: bigint, b: bigint): bigint => (a > b ? a : b);

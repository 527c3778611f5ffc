import * as v from 'valibot';
import { divideDecimalStrings, legacyNumberToDecimalString } from '@/core/chains/decimalAmounts';
import { parseJson, parseNumeric } from '@/core/records';
import { Figure } from '@/core/schemas';
import { SERVER_URL } from '@/core/sdk/environment';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import { createListeners } from '@/platform/listeners';
import { DEFAULT_BUILDER_ADDRESS, HIGHEST_BUILDER_FEE } from '../endpoints';
import { sendJson } from '../secure/sendJson';

export const NUVRA_BUILDER_ADDRESS = DEFAULT_BUILDER_ADDRESS as `0x${string}`;
const readPercent = (rate: unknown): number =>
  /^\d+(\.\d+)?%?$/.test(String(rate)) ? Number.parseFloat(String(rate)) : Number.NaN;
const HIGHEST_PERCENT = readPercent(HIGHEST_BUILDER_FEE);
/** In tenths of a basis point. */
const HIGHEST_FEE = Math.floor(HIGHEST_PERCENT * 1000 + 1e-6);
export const NUVRA_BUILDER_FEE = Math.min(30, HIGHEST_FEE);
export const NUVRA_MAX_BUILDER_FEE_RATE = HIGHEST_BUILDER_FEE;
export const NUVRA_BUILDER_PARAM = { b: NUVRA_BUILDER_ADDRESS, f: NUVRA_BUILDER_FEE };

const Config = v.object({
  builderAddress: v.custom<`0x${string}`>(
    (text) => typeof text === 'string' && /^0x[\da-fA-F]{40}$/.test(text),
  ),
  /** What each order pays, in tenths of a basis point. */
  builderFee: v.pipe(v.unknown(), v.transform(parseNumeric), v.number(), v.integer(), v.minValue(0)),
  /** The most that the person approves: "0.05%". */
  maxBuilderFeeRate: v.pipe(
    v.union([v.pipe(v.string(), v.nonEmpty(), v.transform(asPercentText)), v.number()]),
    v.check((rate) => readPercent(rate) >= 0),
  ),
  /** The fee once more, for whoever shows it. */
  builderFeePercent: Figure,
  builderFeeDecimal: Figure,
});

export type BuilderConfig = v.InferOutput<typeof Config>;

/** A builder that asks for more gets the most that anybody pays. Its address stays: the exchange knows no other. */
function limitFee(config: BuilderConfig): BuilderConfig {
  const isTooMuch = readPercent(config.maxBuilderFeeRate) > HIGHEST_PERCENT;
  const allowed = isTooMuch ? { ...config, maxBuilderFeeRate: NUVRA_MAX_BUILDER_FEE_RATE } : config;
  if (config.builderFee <= HIGHEST_FEE) return allowed;
  return {
    ...allowed,
    builderFee: HIGHEST_FEE,
    builderFeePercent: HIGHEST_FEE / 1000,
    builderFeeDecimal: tenthsBpsToDecimal(HIGHEST_FEE),
  };
}

const Answer = v.object({ success: v.literal(true), data: v.pipe(Config, v.transform(limitFee)) });

export const getDefaultBuilderConfig = (): BuilderConfig => ({
  builderAddress: NUVRA_BUILDER_ADDRESS,
  builderFee: NUVRA_BUILDER_FEE,
  maxBuilderFeeRate: NUVRA_MAX_BUILDER_FEE_RATE,
  builderFeePercent: NUVRA_BUILDER_FEE / 1000,
  builderFeeDecimal: tenthsBpsToDecimal(NUVRA_BUILDER_FEE),
});

let cached: BuilderConfig | null = null;
let inFlight: Promise<BuilderConfig> | null = null;
const changes = createListeners();

export const onBuilderConfigChange = changes.subscribe;

export const getBuilderConfig = (): BuilderConfig => cached ?? getDefaultBuilderConfig();

export function clearBuilderConfigCache(): void {
  cached = null;
  changes.emit();
}

/** The builder field of an order. Await `fetchBuilderConfig` first, or it may name a builder that nobody approved. */
export function getBuilderParam({ builderAddress, builderFee } = getBuilderConfig()) {
  return { b: builderAddress, f: builderFee };
}

/** The backend's configuration, asked for until it has come once. Never rejects: the built-in one stands in. */
export async function fetchBuilderConfig(): Promise<BuilderConfig> {
  if (cached) return cached;
  inFlight ??= requestBuilderConfig()
    .catch(getDefaultBuilderConfig)
    .finally(() => {
      inFlight = null;
    });
  return inFlight;
}

async function requestBuilderConfig(): Promise<BuilderConfig> {
  const { ok, status, text } = await sendJson(`${SERVER_URL}/hyperliquid/builder-config`, 'GET');
  if (!ok) throw new Error(`Failed to fetch builder config: ${status}`);
  const answer = v.safeParse(Answer, parseJson(text));
  if (!answer.success) throw new Error('Invalid builder config response');
  cached = answer.output.data;
  changes.emit();
  return answer.output.data;
}

/** A fraction becomes percent in decimals: the text is signed, and 0.0007 × 100 is not 0.07 in floating point. */
function asPercentText(rate: string): string {
  const fraction = rate.endsWith('%') ? null : legacyNumberToDecimalString(Number.parseFloat(rate));
  return fraction === null ? rate : `${divideDecimalStrings(fraction, '0.01')}%`;
}

/** Whether this builder may take so many percent. */
export async function isAgreedFee(builder: unknown, percent: unknown): Promise<boolean> {
  return [await fetchBuilderConfig(), getDefaultBuilderConfig()].some(
    ({ builderAddress, maxBuilderFeeRate }) =>
      sameEvmAddress(String(builder), builderAddress) &&
      readPercent(percent) <= readPercent(maxBuilderFeeRate),
  );
}

/** The fields of the action that approves this configuration. */
export const builderApprovalOf = ({ builderAddress, maxBuilderFeeRate }: BuilderConfig) => ({
  builder: builderAddress,
  maxFeeRate: String(maxBuilderFeeRate),
});

export const tenthsBpsToPercent = (tenths: number): string => `${tenths / 1000}%`;

export function tenthsBpsToDecimal(tenths: number): number {
  return tenths / 100_000;
}

export const calculateBuilderFee = (notional: number, fee = NUVRA_BUILDER_FEE): number =>
  (notional * fee) / 100_000;

export function parseMaxBuilderFeeValue(value: unknown): number {
  const number = typeof value === 'string' ? Number.parseFloat(value) : value;
  return typeof number === 'number' && Number.isFinite(number) ? number : 0;
}

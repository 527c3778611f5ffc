/*
 * Decides whether a request has the form its operation needs before it is prepared. The three
 * exported checks take values of unknown type and combine the small checks above them, stopping at
 * the first that fails. They answer with a plain boolean, so a caller learns neither which field
 * was wrong nor gets a narrowed type. Fields they do not know are ignored.
 */
import { isRecord } from '@/core/records';

/** An asset as the chain platform names it; native coins have no address. */
interface ChainAsset {
  chain: string;
  kind: 'native' | 'token';
  address?: string;
}

export interface SwapRequest {
  inputAsset: ChainAsset;
  outputAsset: ChainAsset;
  inputAmountRaw: string;
  /** "auto" on Solana only. */
  slippageBps: number | 'auto';
  clientQuoteFingerprint: string;
  /** "sponsored" on EVM chains only. */
  transport?: 'user-paid' | 'sponsored' | 'provider-managed';
  clientCapabilities?: { sponsoredOutputAtaSetup?: 'v1' };
  [field: string]: unknown;
}

/** Either an exact amount or the whole balance, never both. */
export type SolanaTransferRequest = { asset: ChainAsset; recipient: string; [field: string]: unknown } & (
  | { amountRaw: string; sendMax?: false }
  | { sendMax: true; amountRaw?: undefined }
);

export interface RelayBridgeRequest {
  originChainId: number;
  destinationChainId: number;
  originCurrency: string;
  destinationCurrency: string;
  inputAmountRaw: string;
  minimumOutputAmountRaw: string;
  recipient: string;
  [field: string]: unknown;
}

const isTextUpTo = (length: number, value: unknown) =>
  typeof value === 'string' && value.length >= 1 && value.length <= length;
/**
 * Amounts are text, so they may exceed the safe integers. '0' and '120' pass; '', '01', '-1' and
 * '1.5' do not.
 */
const isUnsignedRaw = (value: unknown) => typeof value === 'string' && /^(0|[1-9]\d*)$/.test(value);
const isPositiveRaw = (value: unknown) => typeof value === 'string' && /^[1-9]\d*$/.test(value);
/**
 * Text such as '8453' fails at isSafeInteger, which converts nothing.
 */
const isChainId = (value: unknown) => Number.isSafeInteger(value) && Number(value) > 0;

function isAssetOf(chain: string, asset: unknown): boolean {
  if (!isRecord(asset) || asset.chain !== chain) return false;
  // Even an empty address is refused on a native coin; the field has to be undefined.
  if (asset.kind === 'native') return asset.address === undefined;
  return asset.kind === 'token' && typeof asset.address === 'string' && asset.address !== '';
}

function isSlippage(value: unknown, chain: string): boolean {
  if (value === 'auto') return chain === 'solana';
  // 10000 hundredths of a percent are the whole amount, and fractions such as 2.5 are refused.
  return Number.isInteger(value) && Number(value) >= 0 && Number(value) <= 10000;
}

function hasKnownCapabilities(value: unknown): boolean {
  if (value === undefined) return true;
  if (!isRecord(value)) return false;
  return value.sponsoredOutputAtaSetup === undefined || value.sponsoredOutputAtaSetup === 'v1';
}

/** A swap that may be prepared on `chain` with one of the allowed ways to pay its fees. */
export function isSwapRequest(request: unknown, chain: string, transports: readonly unknown[]): boolean {
  // A missing transport passes only if the caller lists undefined among the transports. An input
  // amount of '0' passes too, unlike in transfers and bridges. Capabilities are looked at on
  // Solana alone.
  return (
    isRecord(request) &&
    isAssetOf(chain, request.inputAsset) &&
    isAssetOf(chain, request.outputAsset) &&
    isUnsignedRaw(request.inputAmountRaw) &&
    isSlippage(request.slippageBps, chain) &&
    isTextUpTo(256, request.clientQuoteFingerprint) &&
    transports.includes(request.transport) &&
    (chain !== 'solana' || hasKnownCapabilities(request.clientCapabilities))
  );
}

export function isSolanaTransferRequest(request: unknown): boolean {
  if (!isRecord(request) || !isAssetOf('solana', request.asset) || !isTextUpTo(128, request.recipient)) {
    return false;
  }
  // Only the value true means the whole balance; with anything else in sendMax an amount above
  // zero is required.
  return request.sendMax === true ? request.amountRaw === undefined : isPositiveRaw(request.amountRaw);
}

export function isRelayBridgeRequest(request: unknown): boolean {
  return (
    isRecord(request) &&
    isChainId(request.originChainId) &&
    isChainId(request.destinationChainId) &&
    isTextUpTo(128, request.originCurrency) &&
    isTextUpTo(128, request.destinationCurrency) &&
    isPositiveRaw(request.inputAmountRaw) &&
    isPositiveRaw(request.minimumOutputAmountRaw) &&
    isTextUpTo(128, request.recipient)
  );
}

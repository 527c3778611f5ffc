import { RELAY_NATIVE_SOL, toRelaySolAddress } from '@/core/chains/nativeSol';
import {
  BASE_NATIVE_ETH_ADDRESS,
  EVM_NATIVE_TOKEN_ADDRESS,
  POLYGON_NATIVE_POL_PORTFOLIO_ADDRESS,
  ROBINHOOD_NATIVE_ETH_ADDRESS,
} from '@/core/chains/nativeTokens';
import { ARBITRUM_NATIVE_ETH_ADDRESS } from '@/core/chains/walletOnlyChains';
import { getRelayDepositAddress, getRelayRequestId } from '@/features/send/relayQuoteSteps';
import { t } from '@/ui/language';
import type { RelayQuote, RelayQuoteRequest } from './relayRecords';

/** How long a quote's prices hold. */
export const RELAY_QUOTE_TTL_MS = 30_000;

type RelayQuoteCheck =
  /** `minimumRaw` is the least that arrives, in base units. Without a request id the transfer can't be followed. */
  { valid: true; minimumRaw: string; requestId?: string } | { valid: false; message: string };

export const isRelayQuoteFresh = ({ receivedAt }: Pick<RelayQuote, 'receivedAt'>): boolean =>
  Date.now() - receivedAt < RELAY_QUOTE_TTL_MS;

/** Whether a quote is for exactly what was asked. What it does not say about the money counts as different. */
export function checkRelayQuote(quote: RelayQuote, request: RelayQuoteRequest): RelayQuoteCheck {
  const { sender, recipient, currencyIn, currencyOut } = quote.details;
  const isOther =
    currencyIn.amount !== request.amount ||
    !isCurrency(currencyIn.currency, request.originChainId, request.originCurrency) ||
    !isCurrency(currencyOut.currency, request.destinationChainId, request.destinationCurrency) ||
    !isSameAddress(recipient, request.recipient) ||
    // Money that is paid into an address may come from anywhere.
    (sender !== undefined && !wantsDepositAddress(request) && !isSameAddress(sender, request.user));
  if (isOther) {
    return {
      valid: false,
      message: t('relay.otherQuote', 'The quote is for a different transfer. Refresh it and try again.'),
    };
  }
  const minimumRaw = currencyOut.minimumAmount ?? currencyOut.amount;
  if (!minimumRaw || !/^[1-9]\d*$/.test(minimumRaw)) {
    return {
      valid: false,
      message: t('relay.noMinimum', 'The quote does not say how much arrives. Refresh it and try again.'),
    };
  }
  if (wantsDepositAddress(request) && !getRelayDepositAddress(quote)) {
    return {
      valid: false,
      message: t('relay.noDepositAddress', 'Relay returned a quote without a deposit address.'),
    };
  }
  return { valid: true, minimumRaw, requestId: getRelayRequestId(quote) };
}

/** Relay then names an address to pay into, which any account can do, in place of a call to make. */
export const wantsDepositAddress = ({ useDepositAddress, refundTo }: RelayQuoteRequest): boolean =>
  Boolean(useDepositAddress || refundTo);

const NATIVE_EVM_ADDRESSES = [
  EVM_NATIVE_TOKEN_ADDRESS,
  BASE_NATIVE_ETH_ADDRESS,
  ROBINHOOD_NATIVE_ETH_ADDRESS,
  ARBITRUM_NATIVE_ETH_ADDRESS,
  POLYGON_NATIVE_POL_PORTFOLIO_ADDRESS,
];

/** Requests name a chain's own coin as the portfolio does, quotes as Relay does. */
function toRelayAddress(address: string): string {
  if (address === 'solana:native') return RELAY_NATIVE_SOL;
  if (address.endsWith(':native')) return EVM_NATIVE_TOKEN_ADDRESS;
  if (!address.startsWith('0x')) return toRelaySolAddress(address);
  const lower = address.toLowerCase();
  return NATIVE_EVM_ADDRESSES.includes(lower) ? EVM_NATIVE_TOKEN_ADDRESS : lower;
}

const isCurrency = (
  quoted: RelayQuote['details']['currencyIn']['currency'],
  chainId: number,
  address: string,
): boolean =>
  quoted?.chainId === chainId &&
  quoted.address !== undefined &&
  toRelayAddress(quoted.address) === toRelayAddress(address);

/** Letter case only carries a checksum, except on Solana. */
const isSameAddress = (quoted: string | undefined, asked: string): boolean =>
  quoted !== undefined &&
  (asked.startsWith('0x') ? quoted.toLowerCase() === asked.toLowerCase() : quoted === asked);

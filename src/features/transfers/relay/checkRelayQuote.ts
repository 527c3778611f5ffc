import { toRelayAddress } from '@/core/chains/relayAddress';
import { isExchangeUsdc } from '@/core/hyperliquid/cash/usdc';
import { numberOrZero } from '@/core/markets/numbers';
import { dollarOf, mostOfPayment, type RelayPayment } from '@/core/wallet/secure/relay/relayPayment';
import { RELAY_HYPERLIQUID } from '@/core/wallet/secure/relaySteps';
import { t } from '@/ui/language';
import { getRelayDepositAddress, getRelayRequestId } from './relayQuoteSteps';
import type { RelayQuote, RelayQuoteRequest } from './relayRecords';

/** How long a quote's prices hold. */
export const RELAY_QUOTE_TTL_MS = 30_000;

type RelayQuoteCheck =
  /** `minimumRaw` is the least that arrives, in base units. Without a request id the transfer can't be followed. */
  { valid: true; minimumRaw: string; requestId?: string } | { valid: false; message: string };

/** By Relay's name: what the network has undone. Relay would call the next payment for the same quote a failure, too. */
const undone = new Set<string | undefined>();
export const noteUndone = (requestId: string): void => void undone.add(requestId);

export const isRelayQuoteFresh = (quote: Pick<RelayQuote, 'receivedAt' | 'steps'>): boolean =>
  Date.now() - quote.receivedAt < RELAY_QUOTE_TTL_MS && !undone.has(getRelayRequestId(quote));

/** Whether a quote is for what was asked. What it does not say about the money counts as different. */
export function checkRelayQuote(quote: RelayQuote, request: RelayQuoteRequest): RelayQuoteCheck {
  const { sender, recipient, currencyIn, currencyOut } = quote.details;
  const isOther =
    (quote.asked ?? request.amount) !== request.amount ||
    !isHonestAmount(currencyIn.amount, toPayment(quote, request)) ||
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

/** Bridges put their fee on top, or round to the last digit in which they count. */
function isHonestAmount(quoted: string | undefined, payment: RelayPayment): boolean {
  if (!quoted || !/^[1-9]\d*$/.test(quoted)) return false;
  const isRounded = BigInt(quoted) * 1000n >= BigInt(payment.amount) * 999n;
  return isRounded && BigInt(quoted) <= mostOfPayment(payment);
}

/** What the person agrees to with this quote on the screen. */
export function toPayment({ details }: RelayQuote, request: RelayQuoteRequest): RelayPayment {
  const { amount, amountUsd } = details.currencyOut;
  const dollar = Number(dollarOf(request.destinationChainId, request.destinationCurrency));
  // Screens show the one or the other.
  const bringsUsd = Math.max(numberOrZero(amountUsd), dollar > 0 ? numberOrZero(amount) / dollar : 0);
  return { ...request, bringsUsd };
}

/** Relay then names an address to pay into, which any account can do, in place of a call to make. */
export const wantsDepositAddress = ({ useDepositAddress, refundTo }: RelayQuoteRequest): boolean =>
  Boolean(useDepositAddress || refundTo);

const isCurrency = (
  quoted: RelayQuote['details']['currencyIn']['currency'],
  chainId: number,
  address: string,
): boolean =>
  quoted?.chainId === chainId &&
  quoted.address !== undefined &&
  (toRelayAddress(quoted.address) === toRelayAddress(address) ||
    (chainId === RELAY_HYPERLIQUID && [quoted.address, address].every(isExchangeUsdc)));

/** Letter case only carries a checksum, except on Solana. */
const isSameAddress = (quoted: string | undefined, asked: string): boolean =>
  quoted !== undefined &&
  (asked.startsWith('0x') ? quoted.toLowerCase() === asked.toLowerCase() : quoted === asked);

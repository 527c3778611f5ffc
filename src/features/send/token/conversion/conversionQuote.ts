import type { PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import { formatRawAmount } from '@/core/chains/decimalAmounts';
import { EVM_NATIVE_TOKEN_ADDRESS } from '@/core/chains/nativeTokens';
import { POLYGON_PUSD_ADDRESS, POLYGON_STABLECOIN_DECIMALS } from '@/core/chains/polygonTokens';
import { checkRelayQuote, isRelayQuoteFresh } from '@/features/transfers/relay/checkRelayQuote';
import type { RelayQuote, RelayQuoteRequest } from '@/features/transfers/relay/relayRecords';
import { t } from '@/ui/language';
import { isNativePolygonSendToken } from '../../sendIntent';
import { parseRelayQuoteDetails } from './relayQuoteDetails';

/** Relay's number for Polygon, where the whole conversion takes place. */
export const POLYGON_RELAY_ID = 137;

/** A quote that was checked to be for exactly this conversion. */
export interface VerifiedConversionQuote {
  /** Names what it is for: another amount or recipient has another key. */
  key: string;
  request: RelayQuoteRequest;
  quote: RelayQuote;
  /** Under which Relay tells what became of the money. */
  requestId: string;
  /** In base units of pUSD: less than this never arrives. */
  minimumReceiveRaw: string;
  minimumReceiveAmount: string;
  feeUsd: string;
  preparedAt: number;
}

/** What turns a token on Polygon into the person's own prediction cash. */
export function buildConversionRequest({
  token,
  senderAddress,
  recipientAddress,
  amountRaw,
}: {
  token: PortfolioToken;
  senderAddress: string;
  recipientAddress: string;
  amountRaw: string;
}): RelayQuoteRequest {
  const isNative = isNativePolygonSendToken(token);
  return {
    user: senderAddress,
    originChainId: POLYGON_RELAY_ID,
    destinationChainId: POLYGON_RELAY_ID,
    originCurrency: isNative ? EVM_NATIVE_TOKEN_ADDRESS : token.address,
    destinationCurrency: POLYGON_PUSD_ADDRESS,
    amount: amountRaw,
    tradeType: 'EXACT_INPUT',
    recipient: recipientAddress,
    protocolVersion: 'preferV2',
    ...(!isNative && { refundTo: senderAddress, useDepositAddress: true, explicitDeposit: true }),
  };
}

export const getConversionKey = (request: RelayQuoteRequest): string => JSON.stringify(request);

/** Throws, in words for the person, when the quote is not for this request or cannot be followed. */
export function verifyConversionQuote(
  quote: RelayQuote,
  request: RelayQuoteRequest,
  amount: string,
): VerifiedConversionQuote {
  const check = checkRelayQuote(quote, request);
  if (!check.valid) throw new Error(check.message);
  const details = parseRelayQuoteDetails(quote, amount, POLYGON_STABLECOIN_DECIMALS);
  // Without a request id nobody could ever say what became of the money.
  if (details?.amountOutDecimals !== POLYGON_STABLECOIN_DECIMALS || !check.requestId) {
    throw new Error(t('send.conversion.invalid', 'Relay returned an invalid conversion quote.'));
  }
  return {
    key: getConversionKey(request),
    request,
    quote,
    requestId: check.requestId,
    minimumReceiveRaw: check.minimumRaw,
    minimumReceiveAmount: formatRawAmount(check.minimumRaw, details.amountOutDecimals),
    feeUsd: details.totalFeeUsdExact,
    preparedAt: Date.now(),
  };
}

export const isConversionQuoteUsable = ({ quote }: VerifiedConversionQuote): boolean =>
  isRelayQuoteFresh(quote);

import { formatRawAmount } from '@/core/chains/decimalAmounts';
import {
  POLYGON_PUSD_ADDRESS,
  POLYGON_STABLECOIN_DECIMALS,
  POLYGON_USDC_ADDRESS,
} from '@/core/chains/polygonTokens';
import { getRelayFeeUsd } from '@/features/transfers/convert/convertQuote';
import { checkRelayQuote, RELAY_QUOTE_TTL_MS } from '@/features/transfers/relay/checkRelayQuote';
import { getFeeOnTop } from '@/features/transfers/relay/feeOnTop';
import type { RelayQuote, RelayQuoteRequest } from '@/features/transfers/relay/relayRecords';
import { SOURCE_CHAIN_ID } from '@/features/transfers/withdraw/withdrawDestinations';
import { t } from '@/ui/language';
import type { SendDeliveryNetwork } from '../deliveryNetworks';
import { decimalAmountToRawOrNull } from '../sendAmounts';

export const CASH_SEND_QUOTE_TTL_MS = RELAY_QUOTE_TTL_MS;
export const CASH_DECIMALS = POLYGON_STABLECOIN_DECIMALS;

/** What the person wants to send, as far as they have said. */
export interface CashSendInput {
  /** As it was typed. */
  amountUsd: string;
  /** On the delivery network. */
  recipientAddress: string | null;
  network: SendDeliveryNetwork | null;
  /** The account that pays. */
  proxyAddress: string | null;
  /** That account makes no free calls: it pays into an address that the quote names. */
  useDepositAddress: boolean;
}

/** Such an account first turns its cash into the dollar that it was made from. */
export const getCashSendOriginCurrency = (useDepositAddress: boolean): string =>
  useDepositAddress ? POLYGON_USDC_ADDRESS : POLYGON_PUSD_ADDRESS;

/** Null while something is missing. */
export function buildCashSendRequest(input: CashSendInput): RelayQuoteRequest | null {
  const { amountUsd, recipientAddress, network, proxyAddress, useDepositAddress } = input;
  const amountRaw = decimalAmountToRawOrNull(amountUsd, CASH_DECIMALS);
  if (!amountRaw || !network || !recipientAddress || !proxyAddress) return null;
  return {
    user: proxyAddress,
    originChainId: SOURCE_CHAIN_ID,
    destinationChainId: network.relayChainId,
    originCurrency: getCashSendOriginCurrency(useDepositAddress),
    destinationCurrency: network.tokenAddress,
    amount: String(amountRaw),
    tradeType: 'EXACT_INPUT',
    recipient: recipientAddress,
    protocolVersion: 'preferV2',
    ...(useDepositAddress && { refundTo: proxyAddress, useDepositAddress }),
  };
}

type CashSendQuoteCheck =
  /** `minimumRaw` is the least that arrives, in the network's base units. */
  { valid: true; minimumRaw: string; requestId: string } | { valid: false; message: string };

/** Whether a quote is for exactly this send, and its transfer can be followed. */
export function validateCashSendQuote(
  quote: RelayQuote,
  request: RelayQuoteRequest,
  network: SendDeliveryNetwork,
): CashSendQuoteCheck {
  const check = checkRelayQuote(quote, request);
  if (!check.valid) return check;
  const { minimumRaw, requestId } = check;
  // With other decimals the review would promise another amount than the one that arrives.
  if (quote.details.currencyOut.currency?.decimals !== network.tokenDecimals || !requestId) {
    return {
      valid: false,
      message: t('send.cashQuote.invalid', 'The quote can’t be verified. Refresh it and try again.'),
    };
  }
  return { valid: true, minimumRaw, requestId };
}

/** What the review shows of a quote. Amounts are in the token that arrives. */
export interface CashSendQuoteSummary {
  receiveAmount: string;
  minimumReceiveAmount: string;
  receiveSymbol: string;
  feeUsd: string;
  /** As much of the fee as leaves beside the amount. */
  feeOnTopUsd: number;
  etaSeconds: number | null;
  requestId: string;
}

export function summarizeCashSendQuote(
  quote: RelayQuote,
  { minimumRaw, requestId }: Extract<CashSendQuoteCheck, { valid: true }>,
  { tokenDecimals, tokenSymbol }: SendDeliveryNetwork,
): CashSendQuoteSummary {
  const { currencyOut, timeEstimate } = quote.details;
  return {
    receiveAmount: formatRawAmount(currencyOut.amount ?? minimumRaw, tokenDecimals),
    minimumReceiveAmount: formatRawAmount(minimumRaw, tokenDecimals),
    receiveSymbol: tokenSymbol,
    feeUsd: summarizeCashSendFee(quote),
    feeOnTopUsd: getFeeOnTop(quote),
    etaSeconds: timeEstimate ?? null,
    requestId,
  };
}

/** Dollars with two decimals. */
export const summarizeCashSendFee = (quote: Pick<RelayQuote, 'fees'>): string =>
  getRelayFeeUsd(quote).toFixed(2);

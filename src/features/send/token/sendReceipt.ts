import { formatRawAmount } from '@/core/chains/decimalAmounts';
import { getFeeConfig } from '@/core/chains/sponsorship/gasless';
import { SEND_DESTINATION_BEHAVIOR } from '../sendTypes';
import { isChainCoin } from './amount/heldTokens';
import type { VerifiedConversionQuote } from './conversion/conversionQuote';
import type { TokenSend } from './tokenSend';

/** What a send costs and brings, in whole tokens. */
interface SendReceipt {
  /** The backend pays the network, and takes this out of the amount for it. */
  sponsorFee: string | null;
  /** Null while a conversion has no quote. */
  received: string | null;
  /** A conversion brings at least this much; every other send exactly this. */
  isMinimum: boolean;
}

export function describeReceipt(
  { behavior, token, amountRaw, amountText }: TokenSend,
  /** Whether the backend pays for transactions on this chain. */
  isGasless: boolean,
  conversion: VerifiedConversionQuote | null,
): SendReceipt {
  if (behavior === SEND_DESTINATION_BEHAVIOR.CONVERSION) {
    return { sponsorFee: null, received: conversion?.minimumReceiveAmount ?? null, isMinimum: true };
  }
  if (!isGasless || isChainCoin(token)) return { sponsorFee: null, received: amountText, isMinimum: false };
  const amount = BigInt(amountRaw);
  const fee = (amount * BigInt(getFeeConfig('token_send').feeBps)) / 10_000n;
  return {
    sponsorFee: formatRawAmount(fee, token.decimals),
    received: formatRawAmount(amount - fee, token.decimals),
    isMinimum: false,
  };
}

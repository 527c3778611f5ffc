import type { PendingSendClaim } from '../../pending/pendingSendStore';
import { toSendFailure } from '../../pending/sendFailures';
import { SEND_DESTINATION_BEHAVIOR } from '../../sendTypes';
import { executeRelayConversion } from '../conversion/executeRelayConversion';
import type { ConfirmedTokenSend } from '../tokenSend';
import { executeTransfer } from './executeTransfer';

/**
 * Makes one attempt, never a second one on its own: its failure says whether the person may make another. Gives the
 * transaction's hash.
 */
export async function executeWithRetry(
  send: ConfirmedTokenSend,
  claim: PendingSendClaim,
  /** Called when money may have left and only the proof is missing. */
  onSubmitted: () => void,
): Promise<string | undefined> {
  const { behavior, conversion, token, amountText } = send;
  try {
    return behavior === SEND_DESTINATION_BEHAVIOR.CONVERSION
      ? await executeRelayConversion(
          { symbol: token.symbol, amount: amountText, quote: conversion },
          claim,
          onSubmitted,
        )
      : await executeTransfer(send, claim, onSubmitted);
  } catch (failure) {
    throw toSendFailure(failure, conversion?.requestId);
  }
}

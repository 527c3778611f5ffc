import { messageOf } from '@/core/errorMessage';
import { APP_CHAIN } from '@/core/sdk/chains';
import { secureTransferService } from '@/core/wallet/secure/secureTransferService';
import { t } from '@/ui/language';
import { decimalAmountToRawOrNull } from '../../sendAmounts';
import type { SendFlowState } from '../../sendFlowState';
import { useSendFlowStore } from '../../sendFlowStore';

/** Says whether the flow is still about the same send, at the same step. */
export function noteSendInputs(): () => boolean {
  const noted = readInputs(useSendFlowStore.getState());
  return () => {
    const now = readInputs(useSendFlowStore.getState());
    return noted.every((input, index) => input === now[index]);
  };
}

const readInputs = (state: SendFlowState) => [
  state.step,
  state.chain,
  state.token?.address,
  state.senderAddress,
  state.recipientAddress,
  state.amountStr,
  state.isMaxAmount,
];

/**
 * The backend prepares a transfer on Solana before the person reviews it. True when the flow's store is ready for the
 * review; it holds the reason otherwise, unless the person has gone on to something else.
 */
export async function prepareTransferForReview(): Promise<boolean> {
  const flow = useSendFlowStore.getState();
  const { chain, token, senderAddress, recipientAddress, amountStr: amount, isMaxAmount: sendMax } = flow;
  if (chain !== APP_CHAIN.SOLANA || !token || !senderAddress || !recipientAddress) {
    flow.clearPreparedSolanaTransfer();
    return true;
  }
  const earlier = flow.preparedSolanaTransfer?.prepared;
  if (earlier && Date.parse(earlier.expiresAt) > Date.now()) return true;
  const isCurrent = noteSendInputs();
  flow.setSolanaTransferPreparing();
  try {
    const transfer = { token, amount, senderAddress, recipientAddress };
    const review = await secureTransferService.prepareSolanaTransferForReview(transfer, { sendMax });
    if (!isCurrent()) return false;
    const taken = review?.prepared.senderAmountRaw;
    if (
      !sendMax &&
      taken !== undefined &&
      taken !== String(decimalAmountToRawOrNull(amount, token.decimals))
    ) {
      throw new Error(t('send.prepare.otherAmount', 'The transfer was prepared for another amount.'));
    }
    if (review) flow.setPreparedSolanaTransfer(review);
    else flow.clearPreparedSolanaTransfer();
    return true;
  } catch (failure) {
    const unable = t('send.prepare.failed', 'Unable to prepare this transfer. Please try again.');
    if (isCurrent()) flow.setSolanaTransferPreparationError(messageOf(failure) ?? unable);
    return false;
  }
}

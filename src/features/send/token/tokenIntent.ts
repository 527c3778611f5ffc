import type { AuthContextValue } from '@/core/auth/AuthProvider';
import type { SendQuantity } from '../sendAmounts';
import type { SendFlowState } from '../sendFlowState';
import type { SendIntent } from '../sendIntent';
import { resolveSendWalletAddress } from '../useSendFlow';

type SendAccount = Pick<AuthContextValue, 'user' | 'walletInfo'>;

/** What stands in the flow, to be judged by `validateSendIntent`. `balance` is what the person holds now. */
export function describeTokenIntent(
  state: SendFlowState,
  { user, walletInfo }: SendAccount,
  balance: SendQuantity | null,
): SendIntent {
  const { token, chain, senderAddress, recipient } = state;
  return {
    token,
    chain,
    senderAddress,
    expectedSenderAddress: resolveSendWalletAddress(chain, walletInfo),
    recipient,
    amount: readEnteredAmount(state),
    balance,
    polymarketProxyAddress: user?.polymarketProxyAddress,
  };
}

/** Somebody who has typed "25." means 25. */
export const readEnteredAmount = ({ amountStr }: Pick<SendFlowState, 'amountStr'>): string =>
  amountStr.replace(/\.$/, '');

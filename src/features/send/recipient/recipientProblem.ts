import { useShallow } from 'zustand/react/shallow';
import { t } from '@/ui/language';
import { getDeliveryNetwork } from '../deliveryNetworks';
import { checkAddressPoisoning, type KnownRecipient } from '../recipientSafety';
import { listKnownRecipients, useSendContactsStore } from '../sendContacts';
import { type SendFlowState, useSendFlowStore } from '../sendFlowStore';
import { CONTRACT_RECIPIENT_VERDICT } from '../tokenContracts';
import { isSameAddress, truncateSendAddress } from './recipientInput';

/** Why the accepted recipient must not be paid. Only a lookalike can be acknowledged. */
export type RecipientProblem =
  { kind: 'token-contract'; tokenSymbol: string } | { kind: 'lookalike'; similarTo: KnownRecipient };

type AcceptedRecipient = Pick<
  SendFlowState,
  'recipient' | 'token' | 'contractCheck' | 'lookalikeAcknowledged'
>;

function findRecipientProblem(
  { recipient, token, contractCheck, lookalikeAcknowledged }: AcceptedRecipient,
  known: readonly KnownRecipient[],
): RecipientProblem | null {
  if (!recipient) return null;
  if (contractCheck.verdict === CONTRACT_RECIPIENT_VERDICT.BLOCKED_TOKEN_CONTRACT) {
    return { kind: 'token-contract', tokenSymbol: contractCheck.tokenSymbol ?? '' };
  }
  // Whatever token it is: the address that people copy most often by mistake.
  const { tokenAddress, tokenSymbol } = describeArrival(token, recipient.chain);
  if (tokenAddress && isSameAddress(recipient.address, tokenAddress, recipient.chain)) {
    return { kind: 'token-contract', tokenSymbol };
  }
  if (lookalikeAcknowledged) return null;
  const { similarTo } = checkAddressPoisoning(recipient.address, recipient.chain, known);
  return similarTo && { kind: 'lookalike', similarTo };
}

/** Cash arrives as the network's own dollar. */
function describeArrival(token: SendFlowState['token'], chain: string) {
  if (token) return { tokenAddress: token.address, tokenSymbol: token.symbol };
  return getDeliveryNetwork(chain) ?? { tokenAddress: '', tokenSymbol: '' };
}

/** The problem at this moment. Every step that leads on asks again, the confirmation included. */
export const readRecipientProblem = (): RecipientProblem | null =>
  findRecipientProblem(useSendFlowStore.getState(), listKnownRecipients(useSendContactsStore.getState()));

export function useRecipientProblem(): RecipientProblem | null {
  const accepted = useSendFlowStore(
    useShallow(({ recipient, token, contractCheck, lookalikeAcknowledged }) => ({
      recipient,
      token,
      contractCheck,
      lookalikeAcknowledged,
    })),
  );
  const contacts = useSendContactsStore();
  return findRecipientProblem(accepted, listKnownRecipients(contacts));
}

export function describeRecipientProblem(problem: RecipientProblem): string {
  if (problem.kind === 'token-contract') {
    return t(
      'send.problem.contract',
      'This is the {{token}} contract, not a wallet: what is sent there is lost. Ask for a wallet address.',
      { token: problem.tokenSymbol },
    );
  }
  const { label, address } = problem.similarTo;
  return t(
    'send.problem.lookalike',
    'This address looks like {{known}}, but it is another one. Scammers use such addresses: compare every character.',
    { known: label || truncateSendAddress(address) },
  );
}

import { serverNow } from '@/core/serverClock';
import { t } from '@/ui/language';
import {
  classifySendDestinationPolicy,
  describeChainMismatch,
  isProxyBackedPredictionCashToken,
  type SendDestination,
  type SendDestinationPolicy,
} from './destinationPolicy';
import { isAddressOfChain, isSameAddressOnChain } from './recipient/recipientInput';
import { decimalAmountToRawOrNull, isPlainInteger, type SendQuantity } from './sendAmounts';
import { SEND_DESTINATION_BEHAVIOR } from './sendTypes';

export {
  classifySendDestinationPolicy,
  isNativePolygonSendToken,
  isProxyBackedPredictionCashToken,
  type SendDestinationPolicy,
} from './destinationPolicy';
export {
  CONTRACT_RECIPIENT_VERDICT,
  type ContractRecipientCheck,
  checkContractRecipient,
  findKnownTokenContract,
  NO_CONTRACT_RECIPIENT,
} from './tokenContracts';

/** Everything that a token send is about to do. */
export interface SendIntent extends SendDestination {
  senderAddress?: string | null;
  /** The person's own wallet on that chain, as of now. */
  expectedSenderAddress?: string | null;
  amount: string;
  /** Without it, the balance of the token's row counts. */
  balance?: SendQuantity | null;
  /** Of an earlier attempt. Only `false` blocks. */
  operationSafeToRetry?: boolean | null;
  preparedTransferExpiresAt?: string | null;
  nowMs?: number;
}

export const SEND_INTENT_ERROR = {
  MISSING_TOKEN: 'MISSING_TOKEN',
  MISSING_CHAIN: 'MISSING_CHAIN',
  TOKEN_CHAIN_MISMATCH: 'TOKEN_CHAIN_MISMATCH',
  INVALID_TOKEN: 'INVALID_TOKEN',
  MANAGED_BALANCE_NOT_TRANSFERABLE: 'MANAGED_BALANCE_NOT_TRANSFERABLE',
  MISSING_SENDER: 'MISSING_SENDER',
  INVALID_SENDER: 'INVALID_SENDER',
  SENDER_MISMATCH: 'SENDER_MISMATCH',
  MISSING_RECIPIENT: 'MISSING_RECIPIENT',
  RECIPIENT_CHAIN_MISMATCH: 'RECIPIENT_CHAIN_MISMATCH',
  INVALID_RECIPIENT: 'INVALID_RECIPIENT',
  DESTINATION_BLOCKED: 'DESTINATION_BLOCKED',
  RETRY_BLOCKED: 'RETRY_BLOCKED',
  PREPARED_TRANSFER_EXPIRED: 'PREPARED_TRANSFER_EXPIRED',
  INVALID_AMOUNT: 'INVALID_AMOUNT',
  INVALID_BALANCE: 'INVALID_BALANCE',
  AMOUNT_EXCEEDS_BALANCE: 'AMOUNT_EXCEEDS_BALANCE',
} as const;
type SendIntentError = keyof typeof SEND_INTENT_ERROR;

interface SendIntentFailure {
  valid: false;
  code: SendIntentError;
  message: string;
  policy?: SendDestinationPolicy;
}

export type SendIntentValidation =
  | SendIntentFailure
  /** In base units. */
  | { valid: true; amountRaw: string; balanceRaw: string; policy: SendDestinationPolicy };

/**
 * Whether a token send may go on, and its exact amount. The first fault counts. Neither a token contract as recipient
 * nor a lookalike address is a fault here: ask `findRecipientProblem` as well.
 */
export function validateSendIntent(intent: SendIntent): SendIntentValidation {
  const fault = findAssetFault(intent) ?? findSenderFault(intent) ?? findRecipientFault(intent);
  if (fault) return fault;
  const policy = classifySendDestinationPolicy(intent);
  if (policy.behavior === SEND_DESTINATION_BEHAVIOR.BLOCKED) {
    return { ...fail('DESTINATION_BLOCKED', policy.message), policy };
  }
  const result = findAttemptFault(intent) ?? checkAmount(intent);
  return { ...result, policy };
}

const fail = (code: SendIntentError, message: string): SendIntentFailure => ({ valid: false, code, message });

function findAssetFault({ token, chain, polymarketProxyAddress }: SendIntent): SendIntentFailure | undefined {
  if (!token) return fail('MISSING_TOKEN', t('send.fault.noToken', 'Choose an asset before continuing.'));
  if (!chain) return fail('MISSING_CHAIN', t('send.fault.noChain', 'Choose a network before continuing.'));
  if (token.chainID !== chain) return fail('TOKEN_CHAIN_MISMATCH', describeChainMismatch());
  if (!token.address || !Number.isInteger(token.decimals) || token.decimals < 0) {
    return fail('INVALID_TOKEN', t('send.fault.token', 'The selected asset has invalid transfer details.'));
  }
  if (isProxyBackedPredictionCashToken(token, polymarketProxyAddress)) {
    return fail(
      'MANAGED_BALANCE_NOT_TRANSFERABLE',
      t(
        'send.fault.managedBalance',
        'Polymarket Cash must be withdrawn from Prediction Markets, not sent as a wallet token.',
      ),
    );
  }
}

function findSenderFault(intent: SendIntent): SendIntentFailure | undefined {
  const { senderAddress: sender, expectedSenderAddress: expected } = intent;
  const chain = intent.chain ?? '';
  if (!sender) {
    return fail('MISSING_SENDER', t('send.fault.noSender', 'The sending wallet is unavailable.'));
  }
  if (!isAddressOfChain(sender, chain)) {
    return fail(
      'INVALID_SENDER',
      t('send.fault.sender', 'The sending wallet does not match the selected network.'),
    );
  }
  if (!expected || !isSameAddressOnChain(sender, expected, chain)) {
    return fail(
      'SENDER_MISMATCH',
      t('send.fault.otherSender', 'The sending wallet no longer matches this account.'),
    );
  }
}

function findRecipientFault({ recipient, chain }: SendIntent): SendIntentFailure | undefined {
  if (!recipient) {
    return fail('MISSING_RECIPIENT', t('send.fault.noRecipient', 'Choose a recipient before continuing.'));
  }
  if (recipient.chain !== chain) {
    return fail(
      'RECIPIENT_CHAIN_MISMATCH',
      t('send.fault.recipientChain', 'The recipient was resolved for a different network.'),
    );
  }
  if (!isAddressOfChain(recipient.address, chain)) {
    return fail(
      'INVALID_RECIPIENT',
      t('send.fault.recipient', 'The recipient address is invalid for the selected network.'),
    );
  }
}

function findAttemptFault(intent: SendIntent): SendIntentFailure | undefined {
  const { operationSafeToRetry, preparedTransferExpiresAt: expiresAt, nowMs = serverNow() } = intent;
  if (operationSafeToRetry === false) {
    return fail(
      'RETRY_BLOCKED',
      t('send.fault.retry', 'Check the previous transfer status before sending again.'),
    );
  }
  // A date that cannot be read is not later than now either.
  if (typeof expiresAt === 'string' && !(Date.parse(expiresAt) > nowMs)) {
    return fail(
      'PREPARED_TRANSFER_EXPIRED',
      t('send.fault.expired', 'The prepared transfer expired. Review the transfer again.'),
    );
  }
}

function checkAmount({ token, amount, balance }: SendIntent) {
  const decimals = token?.decimals ?? 0;
  const raw = decimalAmountToRawOrNull(amount, decimals);
  if (!raw) {
    return fail('INVALID_AMOUNT', t('send.fault.amount', 'Enter a valid amount within the asset precision.'));
  }
  const { raw: balanceRaw, decimals: balanceDecimals } = balance ?? { raw: token?.balance ?? '', decimals };
  if (balanceDecimals !== decimals || !isPlainInteger(balanceRaw)) {
    return fail('INVALID_BALANCE', t('send.fault.balance', 'The available balance could not be verified.'));
  }
  if (raw > BigInt(balanceRaw)) {
    return fail(
      'AMOUNT_EXCEEDS_BALANCE',
      t('send.fault.tooMuch', 'The amount exceeds the available balance.'),
    );
  }
  return { valid: true as const, amountRaw: String(raw), balanceRaw };
}

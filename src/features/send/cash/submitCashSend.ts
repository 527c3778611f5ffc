import { polygonService } from '@/core/chains/evm/PolygonService';
import type { WorkOwner } from '@/core/session/owner';
import { isMPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import { useBridgeStatusStore } from '@/features/transfers/bridge/bridgeStatusStore';
import { followRelayTransfer } from '@/features/transfers/relay/followRelayTransfer';
import { payFromPolymarket } from '@/features/transfers/relay/payFromVenue';
import type { RelayOutcome, SentRelayTransfer } from '@/features/transfers/relay/relayOutcome';
import type { RelayQuote, RelayQuoteRequest } from '@/features/transfers/relay/relayRecords';
import { runRelayQuote } from '@/features/transfers/relay/runRelayQuote';
import { isAbandoned } from '@/features/transfers/relay/unsettledTransfers';
import { SOURCE_CHAIN_ID } from '@/features/transfers/withdraw/withdrawDestinations';
import { t } from '@/ui/language';
import type { SendDeliveryNetwork } from '../deliveryNetworks';
import { armClaim, describeUnsaved } from '../pending/claimSteps';
import {
  buildPendingSendFingerprint,
  claimPendingSendOperation,
  clearPendingSendOperationForClaim,
  clearPendingSendOperationIfCurrent,
  PENDING_SEND_OPERATION_KIND,
  PENDING_SEND_OPERATION_STATE,
  type PendingSendClaim,
  type PendingSendOperation,
  updatePendingSendOperationForClaim,
} from '../pending/pendingSendStore';
import { getRelayRequestId, isNonterminalRelayBridgeStatus } from '../relayQuoteSteps';
import { decimalAmountToRawOrNull } from '../sendAmounts';
import { SEND_DESTINATION_BEHAVIOR } from '../sendTypes';

/** What the person has confirmed. */
export interface CashSend {
  quote: RelayQuote;
  /** What they want at that moment: a quote for anything else sends nothing. */
  request: RelayQuoteRequest;
  network: SendDeliveryNetwork;
}

const FIRST_WAIT = { intervalMs: 2000, timeoutMs: 120_000 };

/**
 * Pays for a cash send, once, and waits a while for Relay's last word. An error that is thrown before `onSent` means
 * that nothing has left.
 */
export async function submitCashSend(
  send: CashSend,
  owner: WorkOwner,
  onSent: (sent: SentRelayTransfer) => void,
): Promise<RelayOutcome> {
  const { quote, request } = send;
  if (await owner.settle(isAnotherOnItsWay())) throw new Error(describeBusy());
  await owner.settle(checkFunds(send));
  const claim = await owner.settle(claimSend(send));
  const release = () => clearPendingSendOperationForClaim(claim).catch(() => false);
  let mayHaveLeft = false;
  try {
    await owner.settle(armClaim(claim, { relayRequestId: getRelayRequestId(quote) }));
    mayHaveLeft = true;
    const outcome = await runRelayQuote({
      ...FIRST_WAIT,
      quote,
      request,
      rememberedBy: 'caller',
      pay: () =>
        payFromPolymarket(quote, {
          proxyAddress: request.user,
          useDepositAddress: request.useDepositAddress === true,
        }),
      onSent(sent) {
        void noteHash(claim, sent);
        onSent(sent);
      },
    });
    // Relay's failure says nothing about where the money is: that send stays locked.
    if (outcome.state !== 'pending' && outcome.state !== 'failed') await release();
    return outcome;
  } catch (error) {
    if (!mayHaveLeft || isMPCAuthExpiredError(error)) await release();
    throw error;
  }
}

const describeBusy = () =>
  t('send.cashRun.busy', 'A transfer is already processing. Check its status before sending again.');

/** Asks Relay itself: what the app last heard of the other transfer may be old. */
async function isAnotherOnItsWay(): Promise<boolean> {
  const { activeTransaction } = useBridgeStatusStore.getState();
  if (!activeTransaction || !isNonterminalRelayBridgeStatus(activeTransaction.status)) return false;
  const transfer = { requestId: activeTransaction.id, txHashes: [] };
  return (await followRelayTransfer(transfer, { timeoutMs: 0 })).state === 'pending';
}

async function checkFunds({ quote, request }: CashSend): Promise<void> {
  const amount = decimalAmountToRawOrNull(quote.details.currencyIn.amount ?? '', 0);
  if (!amount) throw new Error(t('send.cashRun.invalidAmount', 'Invalid quote amount'));
  if ((await polygonService.getPusdBalance(request.user)) < amount) {
    throw new Error(t('send.cashRun.insufficient', 'Insufficient Cash balance for this send.'));
  }
}

/** The same amount to the same address can be under way only once, whatever has happened to the app meanwhile. */
async function claimSend(send: CashSend): Promise<PendingSendClaim> {
  const { request, network } = send;
  const fingerprint = buildPendingSendFingerprint({
    chain: network.key,
    tokenAddress: network.tokenAddress,
    senderAddress: request.user,
    recipientAddress: request.recipient,
    amountRaw: request.amount,
    destinationBehavior: SEND_DESTINATION_BEHAVIOR.DIRECT,
  });
  const claiming = await claimPendingSendOperation({
    fingerprint,
    kind: PENDING_SEND_OPERATION_KIND.RELAY,
  }).catch(() => {
    throw new Error(describeUnsaved());
  });
  if (claiming.claimed) return claiming.claim;
  if (await hasEnded(claiming.existing)) return claimSend(send);
  throw new Error(
    t(
      'send.cashRun.same',
      'You have already sent this amount to this address, and it is still on its way. Nothing was sent again.',
    ),
  );
}

/** Frees an earlier send whose end nobody has noticed yet. */
async function hasEnded(record: PendingSendOperation): Promise<boolean> {
  const { relayRequestId: requestId, txHash, updatedAt: startedAt } = record;
  if (!requestId) return false;
  const transfer = { requestId, txHashes: txHash ? [txHash] : [], originChainId: SOURCE_CHAIN_ID };
  const { state } = await followRelayTransfer(transfer, { timeoutMs: 0 });
  const isOver = state === 'delivered' || state === 'refunded';
  if (!isOver && !(await isAbandoned({ ...transfer, startedAt }))) return false;
  return clearPendingSendOperationIfCurrent(record);
}

/** For whoever looks after the send when this run of the app has ended. */
async function noteHash(claim: PendingSendClaim, { txHashes }: SentRelayTransfer): Promise<void> {
  const txHash = txHashes.at(-1);
  if (!txHash) return;
  const state = PENDING_SEND_OPERATION_STATE.SUBMITTED;
  await updatePendingSendOperationForClaim(claim, { state, txHash }).catch(() => undefined);
}

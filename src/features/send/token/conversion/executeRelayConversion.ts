import { messageOf } from '@/core/errorMessage';
import { APP_CHAIN } from '@/core/sdk/chains';
import { noteOwner, OwnerChangedError, type WorkOwner } from '@/core/session/owner';
import { reviewRelaySteps } from '@/core/wallet/secure/relay/reviewRelaySteps';
import type { RelayStepItem } from '@/core/wallet/secure/relaySteps';
import { secureCoreService } from '@/core/wallet/secure/secureCoreService';
import { secureRelayService } from '@/core/wallet/secure/secureRelayService';
import type { Reviewed } from '@/core/wallet/signing/review';
import { clearBridge, startBridge } from '@/features/transfers/bridge/bridgeStatusStore';
import { resolveDepositError } from '@/features/transfers/deposits/depositErrors';
import { toPayment } from '@/features/transfers/relay/checkRelayQuote';
import { followRelayTransfer } from '@/features/transfers/relay/followRelayTransfer';
import { readRelayState } from '@/features/transfers/relay/relayOutcome';
import { listRelayItems } from '@/features/transfers/relay/relayQuoteSteps';
import { t } from '@/ui/language';
import { armClaim, recordOnClaim } from '../../pending/claimSteps';
import { PENDING_SEND_OPERATION_STATE, type PendingSendClaim } from '../../pending/pendingSendStore';
import { SendConfirmationPendingError, SendNotBroadcastError, textOf } from '../../pending/sendFailures';
import { nameRecipient, OWN_CASH_ACCOUNT } from '../../recipient/recipientLists';
import { isConversionQuoteUsable, POLYGON_RELAY_ID, type VerifiedConversionQuote } from './conversionQuote';
import { resolveRelaySettlement } from './relayQuoteDetails';

interface TokenConversion {
  /** What is given, for the bridge's own display. */
  symbol: string;
  amount: string;
  quote: VerifiedConversionQuote | null;
}

/** Half a minute is long for Relay. What takes longer is followed by the reconciler. */
const FIRST_WAIT = { intervalMs: 2000, timeoutMs: 30_000 };

/** Does what the quote asks, each thing once, and waits a while for Relay's last word. Gives the last hash. */
export async function executeRelayConversion(
  { symbol, amount, quote: verified }: TokenConversion,
  claim: PendingSendClaim,
  onSubmitted: () => void,
): Promise<string | undefined> {
  if (!verified || !isConversionQuoteUsable(verified)) {
    throw new SendNotBroadcastError(t('send.conversion.noQuote', 'Verified conversion quote is unavailable'));
  }
  const { quote, requestId, request } = verified;
  const items = listRelayItems(quote);
  if (items.length === 0) {
    throw new SendNotBroadcastError(t('send.conversion.noRoute', 'No conversion route found'));
  }
  const owner = noteOwner();
  const steps = await owner.settle(reviewRelaySteps(items, toPayment(quote, request))).catch((error) => {
    throw new SendNotBroadcastError(textOf(error));
  });
  const txHash = await doSteps(steps, requestId, claim, owner);
  onSubmitted();

  const pending = (message: string) =>
    new SendConfirmationPendingError(message, { transactionHash: txHash, relayRequestId: requestId });
  // Whoever has signed in meanwhile hears nothing of it.
  if (!owner.isCurrent() || !secureCoreService.getSDK()?.bridge) {
    throw pending(
      t('send.conversion.noStatus', 'Conversion submitted; settlement status is pending. Do not resend it.'),
    );
  }
  startBridge({
    id: requestId,
    status: 'pending',
    fromToken: `${symbol} @Polygon`,
    toToken: `pUSD @${nameRecipient(OWN_CASH_ACCOUNT)}`,
    amount,
  });
  const { status } = await followRelayTransfer({ requestId, txHashes: [txHash] }, FIRST_WAIT).finally(() =>
    // The toast of the send itself tells how it ends, however long that takes. A second one would tell it once more.
    clearBridge(requestId),
  );
  const settlement = resolveRelaySettlement(status, txHash);
  if (settlement.settled) return settlement.transactionHash;
  throw pending(describeUnsettled(status));
}

/** The claim is armed once the first step is signed, before it leaves; from then on it is only kept up to date. */
async function doSteps(
  steps: readonly Reviewed<RelayStepItem>[],
  requestId: string,
  claim: PendingSendClaim,
  owner: WorkOwner,
): Promise<string> {
  const uncertain = (transactionHash: string) =>
    new SendConfirmationPendingError(
      t(
        'send.conversion.uncertain',
        'Conversion execution became uncertain after a transaction was submitted. Do not resend it.',
      ),
      { transactionHash, relayRequestId: requestId },
    );
  let isArmed = false;
  const noteLeaving = async () => {
    if (!isArmed) await armClaim(claim, { relayRequestId: requestId });
    isArmed = true;
  };
  let last = '';
  for (const step of steps) {
    // The wallet that would pay now is somebody else's.
    if (!owner.isCurrent()) {
      throw last ? uncertain(last) : new SendNotBroadcastError(new OwnerChangedError().message);
    }
    const result = await secureRelayService
      .executeRelayStep(step, POLYGON_RELAY_ID, noteLeaving)
      .catch((error) => {
        throw last ? uncertain(last) : error;
      });
    if (!result.success) {
      const known = result.txHash || last;
      if (known) throw uncertain(known);
      const reason = messageOf(result.error) ?? t('send.conversion.failed', 'Conversion failed');
      const message = resolveDepositError(reason, APP_CHAIN.POLYGON);
      throw result.broadcast ? new Error(message) : new SendNotBroadcastError(message);
    }
    last = result.txHash;
    const record = await recordOnClaim(
      claim,
      { state: PENDING_SEND_OPERATION_STATE.SUBMITTED, relayRequestId: requestId, txHash: last },
      t(
        'send.conversion.notSaved',
        'Conversion was submitted, but its durable status record could not be updated. Do not resend it.',
      ),
    );
    // Its outcome is proven already, so nothing more may be paid for it.
    if (!record) break;
  }
  return last;
}

function describeUnsettled(status: string | undefined): string {
  switch (readRelayState(status)) {
    case 'failed':
      return t(
        'send.conversion.relayFailed',
        'The conversion reported a failure after submission. Do not retry until its funds are reconciled.',
      );
    case 'refunded':
      return t(
        'send.conversion.refunded',
        'The conversion entered refund handling. Verify the refund before starting another transfer.',
      );
    default:
      return t(
        'send.conversion.pending',
        'Conversion submitted; settlement is still pending. Do not resend it.',
      );
  }
}

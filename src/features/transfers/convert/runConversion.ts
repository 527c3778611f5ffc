import { ANALYTICS_EVENTS, track, trackFlowStep } from '@/core/analytics';
import type { UnknownRecord } from '@/core/records';
import { APP_CHAIN } from '@/core/sdk/chains';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { MPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import { getRelayRequestId } from '@/features/send/relayQuoteSteps';
import { randomUUID } from '@/platform/crypto';
import { t } from '@/ui/language';
import type { RelayOutcome, SentRelayOutcome } from '../relay/relayOutcome';
import type { RelayQuote, RelayQuoteRequest } from '../relay/relayRecords';
import { runRelayQuote } from '../relay/runRelayQuote';
import { openUnsettledTransfers, type RelayTerms, type UnsettledTransfer } from '../relay/unsettledTransfers';
import type { ConvertAccounts } from './convertAccounts';
import { reportConversion } from './convertEvents';
import type { ConvertibleAsset } from './convertibleAssets';
import { payPreparedSolana } from './payPreparedSolana';

export interface ConversionProgress {
  status:
    | 'signing'
    /** The money has left, and the bridge delivers it. */
    | 'filling'
    /** The same, but it takes long, or can't be asked about. It must not be sent again. */
    | 'pending'
    | 'success'
    | 'refunded'
    | 'failed';
  requestId?: string;
  errorMessage?: string;
}

type Show = (progress: ConversionProgress) => void;

const STATUS: Readonly<Record<RelayOutcome['state'], ConversionProgress['status']>> = {
  'not-sent': 'failed',
  pending: 'pending',
  delivered: 'success',
  refunded: 'refunded',
  failed: 'failed',
};

const FIRST_WAIT = { timeoutMs: 180_000 };
/** By then the person knows that it takes long, and Relay is asked less often. */
const LONG_WAIT = { timeoutMs: 60 * 60_000, intervalMs: 30_000 };

/** Sends what the quote is for, and tells of every change until it has ended. */
export async function runConversion(
  {
    asset,
    quote,
    request,
    sdk,
  }: { asset: ConvertibleAsset; quote: RelayQuote; request: RelayQuoteRequest; sdk: NuvraSDK | null },
  show: Show,
): Promise<void> {
  const attempt = describeAttempt(asset, getRelayRequestId(quote));
  void track(ANALYTICS_EVENTS.FLOW_STARTED, attempt);
  show({ status: 'signing' });
  void trackFlowStep('convert', 'execute_started', attempt);
  const outcome = await runRelayQuote({
    ...FIRST_WAIT,
    quote,
    request,
    rememberedBy: 'device',
    // Wallets on Solana need no SOL for it: the backend prepares the transaction and pays the fee.
    ...(asset.chainID === APP_CHAIN.SOLANA && {
      pay: (nameRequest) => payPreparedSolana({ sdk, quote, request, nameRequest }),
    }),
    onSent({ requestId }) {
      show({ status: 'filling', requestId });
      void track(ANALYTICS_EVENTS.FLOW_SUBMITTED, { ...attempt, outcome: 'pending' });
    },
  }).catch((error): RelayOutcome => {
    if (error instanceof MPCAuthExpiredError) return { state: 'not-sent', error: error.message };
    throw error;
  });
  await finish(request, outcome, attempt, show);
}

/** The latest conversion of this asset that was not seen to arrive, from before the sheet or the app was closed. */
export async function findUnsettledConversion(
  asset: ConvertibleAsset,
  { userAddress, recipient }: ConvertAccounts,
): Promise<UnsettledTransfer | undefined> {
  const transfers = openUnsettledTransfers();
  const transfer = await transfers.find(
    (one) =>
      one.user === userAddress &&
      one.recipient === recipient &&
      one.originChainId === asset.relayChainId &&
      one.originCurrency === asset.address,
  );
  if (!transfer) return undefined;
  const { state } = await transfers.settle(transfer, transfer, { timeoutMs: 0 });
  return state === 'delivered' ? undefined : transfer;
}

/** Follows such a conversion as if it had just been sent. */
export async function followConversion(
  asset: ConvertibleAsset,
  transfer: UnsettledTransfer,
  show: Show,
): Promise<void> {
  show({ status: 'filling', requestId: transfer.requestId });
  const outcome = await openUnsettledTransfers().settle(transfer, transfer, FIRST_WAIT);
  await finish(transfer, outcome, describeAttempt(asset, transfer.requestId), show);
}

async function finish(
  terms: RelayTerms,
  outcome: RelayOutcome,
  attempt: UnknownRecord,
  show: Show,
): Promise<void> {
  const tell = (latest: RelayOutcome) => {
    reportConversion(latest, attempt);
    show({
      status: STATUS[latest.state],
      ...(latest.state === 'not-sent'
        ? { errorMessage: latest.error }
        : { requestId: latest.requestId, errorMessage: explain(latest) }),
    });
  };
  tell(outcome);
  if (outcome.state !== 'pending' || !outcome.requestId) return;
  const latest = await openUnsettledTransfers().settle(terms, outcome, LONG_WAIT);
  if (latest.state !== 'pending') tell(latest);
}

const explain = ({ state, status }: SentRelayOutcome): string | undefined =>
  state === 'failed' ? t('convert.relayFailed', 'Relay reported {{status}}', { status }) : undefined;

const describeAttempt = ({ chainID, symbol }: ConvertibleAsset, requestId: string | undefined) => ({
  flow: 'convert',
  attempt_id: requestId ?? randomUUID(),
  chain_id: chainID,
  token_symbol: symbol,
});

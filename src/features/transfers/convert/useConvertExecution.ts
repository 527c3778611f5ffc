import { useBalanceRefresh } from '@/core/assets/portfolio/balanceRefresh';
import { useAuth } from '@/core/auth/AuthProvider';
import { formatRawAmount } from '@/core/chains/decimalAmounts';
import { parseNumeric } from '@/core/records';
import { APP_CHAIN } from '@/core/sdk/chains';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { findChainKey } from '@/features/deposit/entry/depositDestinations';
import { t } from '@/ui/language';
import { resolveDepositError } from '../deposits/depositErrors';
import { hasSurelyLeft, type SentRelayOutcome } from '../relay/relayOutcome';
import { getRelayRequestId } from '../relay/relayQuoteSteps';
import type { RelayQuote } from '../relay/relayRecords';
import type { PaymentNotes } from '../relay/runRelayQuote';
import type { RelayProgress } from '../relay/sendOverRelay';
import type { HearProgress } from '../relay/transferTeller';
import { useRelayTransfer } from '../relay/useRelayTransfer';
import { findConvertAccounts } from './convertAccounts';
import { createConversionReport } from './convertEvents';
import type { ConvertibleAsset } from './convertibleAssets';
import { buildConvertQuoteRequest } from './convertQuote';
import { payPreparedSolana } from './payPreparedSolana';

interface ConversionProgress {
  status:
    | 'idle'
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
  /** It was under way already when the person asked for the same once more. */
  isEarlier?: boolean;
  /** It is known to have left the wallet. */
  hasLeft?: boolean;
}

export interface ConvertExecutionState extends ConversionProgress {
  /** What is being converted, in base units. */
  amountRaw?: string;
  /** What it becomes by its quote, in dollars. */
  arriving?: number;
  /** Sends the present amount if the quote is still good for it. Does nothing while another one is being shown. */
  execute(conversion: { asset: ConvertibleAsset; quote: RelayQuote; amountRaw: string }): Promise<void>;
  /** Shows an earlier conversion of this asset that has not arrived, if there is one. */
  resume(asset: ConvertibleAsset): Promise<void>;
  reset(): void;
}

/** Turns assets of the wallet into cash. What is under way when its screen closes is told of outside. */
export function useConvertExecution(): ConvertExecutionState {
  const { sdk } = useNuvraSDK();
  const auth = useAuth();
  const { scheduleBalanceRefresh } = useBalanceRefresh();
  const { progress, terms, label, send, resume, reset } = useRelayTransfer({ keepPresentation: true });

  function listen(asset: ConvertibleAsset, requestId?: string): HearProgress {
    const report = createConversionReport(asset, requestId);
    return (next) => {
      report(next);
      if (next.state === 'sending' || (next.state === 'pending' && !next.isLate)) return;
      const mayHaveArrived = next.state === 'delivered' || next.state === 'pending';
      scheduleBalanceRefresh(undefined, { includePrediction: mayHaveArrived, includePortfolio: true });
    };
  }

  return {
    ...describe(progress, terms?.originChainId),
    amountRaw: progress && terms?.amount,
    arriving: parseNumeric(label?.arriving),
    async execute({ asset, quote, amountRaw }) {
      const request = buildConvertQuoteRequest({ asset, amountRaw, ...findConvertAccounts(auth, asset) });
      const label = {
        amount: formatRawAmount(amountRaw, asset.decimals),
        fromToken: asset.symbol,
        toToken: t('convert.cash', 'Cash'),
        arriving: quote.details.currencyOut.amountFormatted,
      };
      const transfer = {
        quote,
        request,
        label,
        staysSignedIn: true,
        // Wallets on Solana need no SOL for it: the backend prepares the transaction and pays the fee.
        ...(asset.chainID === APP_CHAIN.SOLANA && {
          pay: (notes: PaymentNotes) => payPreparedSolana({ sdk, quote, request, ...notes }),
        }),
      };
      await send(transfer, listen(asset, getRelayRequestId(quote)));
    },
    resume(asset) {
      const { userAddress, recipient } = findConvertAccounts(auth, asset);
      return resume(
        (one) =>
          one.user === userAddress &&
          one.recipient === recipient &&
          one.originChainId === asset.relayChainId &&
          one.originCurrency === asset.address,
        listen(asset),
      );
    },
    reset,
  };
}

function describe(progress: RelayProgress | undefined, chainId: number | undefined): ConversionProgress {
  if (!progress) return { status: 'idle' };
  switch (progress.state) {
    case 'sending':
      return { status: 'signing' };
    case 'not-sent':
      return {
        status: 'failed',
        errorMessage: resolveDepositError(
          progress.error,
          chainId === undefined ? undefined : findChainKey(chainId),
        ),
      };
    case 'pending':
      return { ...nameSent(progress), status: progress.isLate ? 'pending' : 'filling' };
    case 'failed':
      return {
        ...nameSent(progress),
        status: 'failed',
        errorMessage: t('convert.relayFailed', 'Relay reported {{status}}', { status: progress.status }),
      };
    default:
      return { ...nameSent(progress), status: progress.state === 'delivered' ? 'success' : 'refunded' };
  }
}

const nameSent = (sent: SentRelayOutcome) => ({
  requestId: sent.requestId,
  isEarlier: sent.isEarlier,
  hasLeft: hasSurelyLeft(sent),
});

import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useBalanceRefresh } from '@/core/assets/portfolio/balanceRefresh';
import { useAuth } from '@/core/auth/AuthProvider';
import { formatRawAmount } from '@/core/chains/decimalAmounts';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { showErrorToast } from '@/ui/feedback/showToast';
import { t } from '@/ui/language';
import {
  startBridge,
  updateBridgeStatusForTransaction,
  useBridgeStatusStore,
} from '../bridge/bridgeStatusStore';
import type { RelayQuote } from '../relay/relayRecords';
import { findConvertAccounts } from './convertAccounts';
import type { ConvertibleAsset } from './convertibleAssets';
import { buildConvertQuoteRequest } from './convertQuote';
import {
  type ConversionProgress,
  findUnsettledConversion,
  followConversion,
  runConversion,
} from './runConversion';

/** What is being converted, and how far it is. */
interface Conversion {
  asset: ConvertibleAsset;
  /** In base units. */
  amountRaw: string;
  progress: ConversionProgress;
}

export interface ConvertExecutionState extends Omit<ConversionProgress, 'status'> {
  status: 'idle' | ConversionProgress['status'];
  /** What is being converted, in base units. */
  amountRaw?: string;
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
  const [shown, setShown] = useState<Conversion>();
  /** The same at every moment, also between two renders and after the last one. */
  const present = useRef<Conversion>(undefined);

  async function start(
    { asset, amountRaw }: Pick<Conversion, 'asset' | 'amountRaw'>,
    run: (show: (progress: ConversionProgress) => void) => Promise<void>,
  ): Promise<void> {
    const conversion: Conversion = { asset, amountRaw, progress: { status: 'signing' } };
    present.current = conversion;
    const show = (progress: ConversionProgress) => {
      conversion.progress = progress;
      if (present.current === conversion) {
        setShown({ ...conversion });
      } else {
        handOver(conversion);
        if (progress.status === 'failed' && !progress.requestId) tellOfFailure(progress);
      }
      const { status } = progress;
      if (status === 'signing' || status === 'filling') return;
      const mayHaveArrived = status === 'success' || status === 'pending';
      scheduleBalanceRefresh(undefined, { includePrediction: mayHaveArrived, includePortfolio: true });
    };
    // Anything else that can be thrown here means that somebody else has signed in: nothing of this is theirs.
    await run(show).catch(() => undefined);
  }

  function leave(): void {
    if (present.current) handOver(present.current);
    present.current = undefined;
  }

  const leaveScreen = useEffectEvent(leave);
  useEffect(() => () => leaveScreen(), []);

  return {
    status: 'idle',
    ...shown?.progress,
    amountRaw: shown?.amountRaw,
    async execute({ asset, quote, amountRaw }) {
      if (present.current && !ENDED.includes(present.current.progress.status)) return;
      const request = buildConvertQuoteRequest({ asset, amountRaw, ...findConvertAccounts(auth, asset) });
      await start({ asset, amountRaw }, (show) => runConversion({ asset, quote, request, sdk }, show));
    },
    async resume(asset) {
      const earlier = await findUnsettledConversion(asset, findConvertAccounts(auth, asset)).catch(
        () => undefined,
      );
      if (!earlier || present.current) return;
      await start({ asset, amountRaw: earlier.amount }, (show) => followConversion(asset, earlier, show));
    },
    reset() {
      leave();
      setShown(undefined);
    },
  };
}

const ENDED: readonly ConversionProgress['status'][] = ['success', 'refunded', 'failed'];

/** Relay's words for how a conversion has ended. */
const LAST_WORDS: Partial<Record<ConversionProgress['status'], string>> = {
  success: 'success',
  refunded: 'refunded',
  failed: 'failure',
};

/** What is on its way and no longer on this screen is followed by the app's own toasts. */
function handOver({ asset, amountRaw, progress: { status, requestId } }: Conversion): void {
  const isOnItsWay = status === 'filling' || status === 'pending';
  const { activeTransaction } = useBridgeStatusStore.getState();
  const lastWord = LAST_WORDS[status];
  // Relay may have said it just before the toasts took over.
  if (requestId && lastWord) updateBridgeStatusForTransaction(requestId, lastWord);
  if (!isOnItsWay || !requestId || activeTransaction?.id === requestId) return;
  const amount = formatRawAmount(amountRaw, asset.decimals);
  const toToken = t('convert.cash', 'Cash');
  startBridge(
    { id: requestId, status: 'pending', amount, fromToken: asset.symbol, toToken },
    { keepPresentation: true },
  );
}

/** That one was never sent, so nothing else speaks of it. */
function tellOfFailure({ errorMessage }: ConversionProgress): void {
  showErrorToast(t('convert.notConverted', 'Nothing was converted'), { description: errorMessage });
}

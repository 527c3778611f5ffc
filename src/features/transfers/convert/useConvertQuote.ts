import { useEffect, useEffectEvent, useState } from 'react';
import { captureHandledError, trackOperation } from '@/core/analytics';
import { useAuth } from '@/core/auth/AuthProvider';
import { messageOf } from '@/core/errorMessage';
import { useTranslation } from '@/ui/language';
import type { RelayQuote } from '../relay/relayRecords';
import { findConvertAccounts } from './convertAccounts';
import type { ConvertibleAsset } from './convertibleAssets';
import {
  buildConvertQuoteRequest,
  CONVERT_QUOTE_TTL_MS,
  type ConvertQuoteErrorKind,
  type ConvertQuoteSummary,
  classifyConvertQuoteError,
  summarizeConvertQuote,
} from './convertQuote';
import { useRelayQuote } from './useRelayQuote';

interface QuoteState {
  status: 'idle' | 'loading' | 'ready' | 'error';
  /** The last one that came; it is for the present amount only while the status is "ready". */
  quote?: RelayQuote;
  summary?: ConvertQuoteSummary;
  errorKind?: ConvertQuoteErrorKind;
  errorMessage?: string;
}

export interface ConvertQuoteState extends QuoteState {
  /** Until the quote is asked for again. */
  secondsLeft: number;
  refresh: () => void;
  /** In base units. */
  amountRaw: string;
  setAmountRaw: (amountRaw: string) => void;
}

/** What an asset brings in cash, asked again whenever the amount changes or the quote has expired. */
export function useConvertQuote(
  asset: ConvertibleAsset,
  startAmountRaw: string = asset.quantityRaw,
): ConvertQuoteState {
  const { t } = useTranslation();
  const { mutateAsync: askRelay } = useRelayQuote();
  const { userAddress, recipient } = findConvertAccounts(useAuth(), asset);
  const [amountRaw, setAmountRaw] = useState(startAmountRaw);
  const [refreshes, setRefreshes] = useState(0);
  const [state, setState] = useState<QuoteState>({ status: 'idle' });
  const [now, setNow] = useState(0);
  const { chainID, assetKey } = asset;

  const askForQuote = useEffectEvent(async (isCurrent: () => boolean) => {
    const fail = (errorKind: ConvertQuoteErrorKind, errorMessage: string) =>
      setState(({ quote, summary }) => ({ status: 'error', quote, summary, errorKind, errorMessage }));
    if (!recipient) return fail('network', t('convert.noAccount', 'Polymarket account not ready'));
    if (!userAddress || amountRaw === '0') return fail('network', t('convert.noWallet', 'Wallet not ready'));
    setState(({ quote, summary }) => ({ status: 'loading', quote, summary }));
    try {
      const request = buildConvertQuoteRequest({ asset, amountRaw, userAddress, recipient });
      const properties = { flow: 'convert', chain_id: chainID };
      const quote = await trackOperation('convert.quote', () => askRelay(request), properties);
      if (!isCurrent()) return;
      setNow(Date.now());
      setState({ status: 'ready', quote, summary: summarizeConvertQuote(quote, asset, amountRaw) });
    } catch (error) {
      if (!isCurrent()) return;
      const message = messageOf(error) ?? t('convert.noQuote', 'Failed to fetch quote');
      const kind = classifyConvertQuoteError(message);
      if (kind === 'network') {
        captureHandledError(error, {
          location: 'prediction.convert.quote',
          level: 'warning',
          tags: { chain_id: chainID, token_symbol: asset.symbol },
        });
      }
      fail(kind, message);
    }
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: each of these makes the last quote one for something else
  useEffect(() => {
    let isLate = false;
    void askForQuote(() => !isLate);
    return () => {
      isLate = true;
    };
  }, [assetKey, amountRaw, userAddress, recipient, refreshes]);

  const receivedAt = state.status === 'ready' ? state.quote?.receivedAt : undefined;
  useEffect(() => {
    if (receivedAt === undefined) return;
    const clock = setInterval(() => {
      setNow(Date.now());
      if (Date.now() - receivedAt >= CONVERT_QUOTE_TTL_MS) setRefreshes((count) => count + 1);
    }, 1000);
    return () => clearInterval(clock);
  }, [receivedAt]);

  return {
    ...state,
    secondsLeft:
      receivedAt === undefined ? 0 : Math.max(0, Math.ceil((receivedAt + CONVERT_QUOTE_TTL_MS - now) / 1000)),
    refresh: () => setRefreshes((count) => count + 1),
    amountRaw,
    setAmountRaw,
  };
}

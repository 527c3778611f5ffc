import { useEffect, useEffectEvent, useState } from 'react';
import { messageOf } from '@/core/errorMessage';
import { useRelayQuote } from '@/features/transfers/convert/useRelayQuote';
import { RELAY_QUOTE_TTL_MS } from '@/features/transfers/relay/checkRelayQuote';
import type { RelayQuoteRequest } from '@/features/transfers/relay/relayRecords';
import { t } from '@/ui/language';
import { getConversionKey, type VerifiedConversionQuote, verifyConversionQuote } from './conversionQuote';

/** The next quote comes before the last one is too old to be confirmed. */
const RENEW_AFTER_MS = RELAY_QUOTE_TTL_MS - 10_000;

interface QuoteState {
  quote: VerifiedConversionQuote | null;
  isLoading: boolean;
  error: string | null;
}

const NO_QUOTE: QuoteState = { quote: null, isLoading: false, error: null };

/** What a conversion brings, kept fresh until it is confirmed. Without a request nothing is asked. */
export function useConversionQuote(
  request: RelayQuoteRequest | null,
  amount: string,
): QuoteState & { refresh: () => void } {
  const { mutateAsync: askRelay } = useRelayQuote();
  const [state, setState] = useState(NO_QUOTE);
  const [refreshes, setRefreshes] = useState(0);
  const key = request && getConversionKey(request);

  const askForQuote = useEffectEvent(async (isLate: () => boolean) => {
    if (!request) return;
    setState(({ quote }) => ({ quote, isLoading: true, error: null }));
    try {
      const quote = verifyConversionQuote(await askRelay(request), request, amount);
      if (!isLate()) setState({ quote, isLoading: false, error: null });
    } catch (failure) {
      const error =
        messageOf(failure) ?? t('send.conversion.unavailable', 'A verified conversion quote is unavailable.');
      if (!isLate()) setState({ ...NO_QUOTE, error });
    }
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: a refresh asks for the same again
  useEffect(() => {
    if (key === null) return;
    let isOver = false;
    void askForQuote(() => isOver);
    return () => {
      isOver = true;
    };
  }, [key, refreshes]);

  const { quote } = state;
  const refresh = () => setRefreshes((count) => count + 1);
  useEffect(() => {
    if (!quote || key === null) return;
    const timer = setTimeout(() => setRefreshes((count) => count + 1), RENEW_AFTER_MS);
    return () => clearTimeout(timer);
  }, [quote, key]);

  if (key === null) return { ...NO_QUOTE, refresh };
  return { ...state, quote: quote?.key === key ? quote : null, refresh };
}

import { useEffect, useEffectEvent, useState } from 'react';
import { captureHandledError } from '@/core/analytics';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { useRelayQuote } from '@/features/transfers/convert/useRelayQuote';
import type { RelayQuote } from '@/features/transfers/relay/relayRecords';
import { whyNotSent } from '@/features/transfers/relay/whyNotSent';
import { t } from '@/ui/language';
import {
  buildCashSendRequest,
  CASH_SEND_QUOTE_TTL_MS,
  type CashSendInput,
  type CashSendQuoteSummary,
  summarizeCashSendQuote,
  validateCashSendQuote,
} from './cashSendQuote';

interface QuoteState {
  status: 'idle' | 'loading' | 'ready' | 'error' | 'expired';
  /** The last one that came; it is for the present input only while the status is "ready". */
  quote: RelayQuote | null;
  summary: CashSendQuoteSummary | null;
  errorMessage: string | null;
}

interface CashSendQuoteState extends QuoteState {
  /** For which the quote still holds. */
  secondsLeft: number;
  refresh: () => void;
}

const NO_QUOTE: QuoteState = { status: 'idle', quote: null, summary: null, errorMessage: null };

/** What the recipient would get, asked anew whenever the input changes. An expired quote waits for `refresh`. */
export function useCashSendQuote(input: CashSendInput & { enabled: boolean }): CashSendQuoteState {
  const { sdk } = useNuvraSDK();
  const { mutateAsync: askRelay } = useRelayQuote();
  const [state, setState] = useState(NO_QUOTE);
  const [refreshes, setRefreshes] = useState(0);
  const [now, setNow] = useState(0);
  const { enabled, network } = input;
  const request = buildCashSendRequest(input);
  const inputKey = JSON.stringify(request);

  const run = useEffectEvent(async (isLatest: () => boolean) => {
    if (!enabled) return setState((last) => ({ ...last, status: 'idle', errorMessage: null }));
    if (!request || !network) return setState(NO_QUOTE);
    setState((last) => ({ ...last, status: 'loading', errorMessage: null }));
    try {
      const quote = await askRelay(request);
      if (!isLatest()) return;
      const check = validateCashSendQuote(quote, request, network);
      if (!check.valid) throw new Error(check.message);
      setNow(Date.now());
      const summary = summarizeCashSendQuote(quote, check, network);
      setState({ status: 'ready', quote, summary, errorMessage: null });
    } catch (error) {
      if (!isLatest()) return;
      captureHandledError(error, {
        location: 'send.cash.quote',
        level: 'warning',
        tags: { feature: 'wallet', flow: 'send', network: network.label },
      });
      const errorMessage = whyNotSent(
        error,
        t('send.cashQuote.unavailable', 'A verified conversion quote is unavailable.'),
      );
      setState({ ...NO_QUOTE, status: 'error', errorMessage });
    }
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: each of these makes the last quote one for something else
  useEffect(() => {
    let isLate = false;
    void run(() => !isLate);
    return () => {
      isLate = true;
    };
  }, [enabled, inputKey, sdk, refreshes]);

  const receivedAt = state.status === 'ready' ? state.quote?.receivedAt : undefined;
  useEffect(() => {
    if (receivedAt === undefined) return;
    const clock = setInterval(() => {
      setNow(Date.now());
      if (Date.now() - receivedAt >= CASH_SEND_QUOTE_TTL_MS) {
        setState((last) => ({ ...last, status: 'expired' }));
      }
    }, 1000);
    return () => clearInterval(clock);
  }, [receivedAt]);

  return {
    ...state,
    secondsLeft:
      receivedAt === undefined
        ? 0
        : Math.max(0, Math.ceil((receivedAt + CASH_SEND_QUOTE_TTL_MS - now) / 1000)),
    refresh: () => setRefreshes((count) => count + 1),
  };
}

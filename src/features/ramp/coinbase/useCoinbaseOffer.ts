import { useEffect, useEffectEvent, useState } from 'react';
import { messageOf } from '@/core/errorMessage';
import type { RampService } from '@/core/sdk/funding/RampService';
import type { CoinbaseHeadlessQuote } from '@/core/sdk/funding/rampRecords';
import { NuvraError } from '@/core/sdk/NuvraError';
import { t } from '@/ui/language';
import {
  type CoinbaseHeadlessQuoteRequest,
  mapCoinbaseHeadlessQuoteToRampQuote,
} from '../quotes/coinbaseQuote';
import { assessRampQuotePaymentConsistency, assessRampQuoteSafety } from '../quotes/quoteChecks';
import { LOCAL_RAMP_QUOTE_TTL_MS, MIN_RAMP_QUOTE_CONFIRM_MS, type RampQuote } from '../quotes/rampQuote';

/** Fails in words for the person when there is no quote to be had. */
export async function requestCoinbaseHeadlessQuote(
  ramp: RampService | undefined,
  request: CoinbaseHeadlessQuoteRequest,
): Promise<CoinbaseHeadlessQuote> {
  if (!ramp) throw new Error(t('ramp.coinbase.noQuoteService', 'Coinbase quote API is unavailable'));
  try {
    return await ramp.getCoinbaseQuote(request);
  } catch (error) {
    const isEmpty = error instanceof NuvraError && error.code === 'INVALID_RESPONSE';
    throw isEmpty ? new Error(t('ramp.coinbase.emptyQuote', 'Coinbase did not return a quote')) : error;
  }
}

interface Offer {
  quote?: RampQuote;
  isLoading: boolean;
  error?: string;
}

/** Coinbase's offer, kept fresh while somebody looks at it. */
export function useCoinbaseOffer(
  ramp: RampService | undefined,
  request: CoinbaseHeadlessQuoteRequest,
  isNeeded: boolean,
) {
  const [offer, setOffer] = useState<Offer>({ isLoading: false });
  const [round, setRound] = useState(0);

  const load = useEffectEvent(async (isCurrent: () => boolean) => {
    setOffer(({ quote }) => ({ quote, isLoading: true }));
    const next = await fetchOffer(ramp, request).catch(
      (error: unknown): Offer => ({
        isLoading: false,
        error: messageOf(error) ?? t('ramp.coinbase.noQuote', 'Coinbase’s offer couldn’t be loaded.'),
      }),
    );
    if (isCurrent()) setOffer(next);
  });
  useEffect(() => {
    if (!isNeeded) return;
    let isCurrent = true;
    void load(() => isCurrent);
    const renewal = setTimeout(
      () => setRound(round + 1),
      LOCAL_RAMP_QUOTE_TTL_MS - MIN_RAMP_QUOTE_CONFIRM_MS,
    );
    return () => {
      isCurrent = false;
      clearTimeout(renewal);
    };
  }, [isNeeded, round]);
  return { ...offer, reload: () => setRound(round + 1) };
}

/** An offer that must not be confirmed fails, in words for the person. */
async function fetchOffer(
  ramp: RampService | undefined,
  request: CoinbaseHeadlessQuoteRequest,
): Promise<Offer> {
  const answer = await requestCoinbaseHeadlessQuote(ramp, request);
  const quote = mapCoinbaseHeadlessQuoteToRampQuote(answer, request, 'coinbase-headless-review');
  const issue =
    assessRampQuotePaymentConsistency(quote, request.paymentAmount, request.paymentCurrency) ??
    assessRampQuoteSafety(quote);
  if (issue) throw new Error(issue.message);
  return { quote, isLoading: false };
}

import { useEffect, useEffectEvent, useState } from 'react';
import { Keyboard } from 'react-native';
import {
  ANALYTICS_EVENTS,
  captureHandledError,
  createAnalyticsId,
  track,
  trackOperation,
} from '@/core/analytics';
import { useBalanceRefresh } from '@/core/assets/portfolio/balanceRefresh';
import { formatRawAmount } from '@/core/chains/decimalAmounts';
import { messageOf } from '@/core/errorMessage';
import { chainIdMap } from '@/features/deposit/entry/depositDestinations';
import type { PredictionPlatform } from '@/features/deposit/entry/fundingTransferParams';
import { haptics } from '@/ui/haptics';
import { t } from '@/ui/language';
import { formatAmount } from '../baseUnitAmount';
import { UNTRACKED } from '../bridge/bridgeStatusStore';
import { isRelayQuoteFresh } from '../relay/checkRelayQuote';
import type { RelayQuote, RelayQuoteRequest } from '../relay/relayRecords';
import type { HearProgress } from '../relay/transferTeller';
import { useRelayTransfer } from '../relay/useRelayTransfer';
import { useRequestedQuote } from '../relay/useRequestedQuote';
import { describePayer, useVenuePayment, VENUE_CASH_DECIMALS } from './venueAccount';
import { DESTINATION_OPTIONS } from './withdrawDestinations';

interface BridgeFlowInputs {
  /** The account on Polymarket. */
  proxyAddress?: string;
  /** The person's EVM wallet, under which the exchange knows them. */
  walletAddress?: string;
  platform?: PredictionPlatform;
  polymarketWalletType?: string | null;
  recipientAddress: string;
  destinationChainId: number;
  destinationCurrency: string;
  /** What the venue holds, in dollars. */
  tradingBalance: number;
  /** The shared sheets stay open when the money leaves. */
  keepPresentation?: boolean;
}

/** Takes cash out of a venue, to another chain. */
export function useBridgeFlow({
  proxyAddress = '',
  walletAddress = '',
  platform = 'polymarket',
  polymarketWalletType,
  recipientAddress,
  destinationChainId,
  destinationCurrency,
  tradingBalance,
  keepPresentation,
}: BridgeFlowInputs) {
  const isHyperliquid = platform === 'hyperliquid';
  const source = isHyperliquid ? walletAddress : proxyAddress;
  const { scheduleBalanceRefresh } = useBalanceRefresh();
  const payFrom = useVenuePayment();
  const { requested, ...asking } = useRequestedQuote();
  const [attemptId] = useState(createAnalyticsId);
  const [error, setError] = useState<string>();
  const [isCheckingStatus, setCheckingStatus] = useState(false);
  const [submittedQuote, setSubmittedQuote] = useState<RelayQuote>();
  const { progress, terms, ...transfer } = useRelayTransfer({ keepPresentation });
  const hear: HearProgress = (next, isShown) => {
    if (next.state === 'sending') return;
    if (next.state === 'not-sent' && isShown) {
      // It must be looked at again before the next try.
      asking.clear();
      fail(next.error);
    }
    // After a failure as well: cash may have been moved on the exchange before it.
    const scope = isHyperliquid ? { evmAddress: walletAddress } : { polymarketProxyAddress: proxyAddress };
    scheduleBalanceRefresh(undefined, scope);
  };
  // One from before this screen may go elsewhere than what is chosen on it.
  const destinationName = nameDestination(progress && terms ? terms.destinationChainId : destinationChainId);

  const isExecuting = progress?.state === 'sending';
  const sent =
    progress && progress.state !== 'sending' && progress.state !== 'not-sent' ? progress : undefined;
  const submittedRequestId = sent && (sent.requestId ?? `${UNTRACKED}${attemptId}`);
  const submissionStatus = sent && (sent.status ?? 'pending');

  const buildRequest = (amount: string): RelayQuoteRequest => ({
    ...describePayer({ platform, address: source, walletType: polymarketWalletType }),
    destinationChainId,
    destinationCurrency,
    amount,
    tradeType: 'EXACT_INPUT',
    recipient: recipientAddress,
    protocolVersion: 'preferV2',
  });
  // A quote for another destination is none.
  const isCurrent =
    requested && JSON.stringify(buildRequest(requested.request.amount)) === JSON.stringify(requested.request);
  const current = isCurrent ? requested : undefined;

  function fail(message: string): void {
    setError(message);
    haptics.error();
  }

  /** A quote that got old is renewed without a word. */
  async function getQuote(typed: string, { isRenewal = false } = {}): Promise<void> {
    if (isExecuting) return;
    if (!source) {
      fail(
        isHyperliquid
          ? t('withdraw.noWallet', 'Missing wallet address')
          : t('withdraw.noProxy', 'Missing proxy address'),
      );
      return;
    }
    const amount = formatAmount(typed, VENUE_CASH_DECIMALS[platform]);
    if (!amount || amount === '0') return fail(t('withdraw.noAmount', 'Enter a valid amount'));
    if (Number(typed) > tradingBalance) return fail(t('withdraw.tooMuch', 'Insufficient balance'));
    setError(undefined);
    Keyboard.dismiss();
    try {
      const quote = await asking.ask(buildRequest(amount), typed, (question) =>
        trackOperation('withdraw.quote', question, {
          flow: 'withdraw',
          venue: platform,
          destination_chain_id: destinationChainId,
        }),
      );
      if (quote && !isRenewal) haptics.success();
    } catch (thrown) {
      const message = messageOf(thrown) ?? t('withdraw.noQuote', 'Failed to fetch quote');
      if (!isExpected(message)) {
        captureHandledError(thrown, {
          location: 'prediction.withdraw.getQuote',
          level: 'warning',
          tags: {
            feature: 'prediction',
            flow: 'withdraw',
            platform,
            destination_chain_id: destinationChainId,
          },
          context: {
            amount: typed,
            hasSourceAddress: Boolean(source),
            hasRecipientAddress: Boolean(recipientAddress),
            sourceChainId: buildRequest(amount).originChainId,
            destinationCurrency,
            polymarketWalletType,
          },
        });
      }
      fail(message);
    }
  }

  const resume = useEffectEvent(() =>
    transfer.resume(({ user, originChainId }) => {
      const payer = buildRequest('0');
      return user === payer.user && originChainId === payer.originChainId;
    }, hear),
  );
  useEffect(() => {
    if (source) void resume();
  }, [source]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a transfer that is told of again is a new event
  useEffect(() => {
    if (!submissionStatus) return;
    const hasFailed = ['failure', 'refund', 'refunded'].includes(submissionStatus);
    const isConfirmed = submissionStatus === 'success';
    const ending = hasFailed ? ANALYTICS_EVENTS.FLOW_FAILED : ANALYTICS_EVENTS.FLOW_PENDING;
    void track(isConfirmed ? ANALYTICS_EVENTS.FLOW_COMPLETED : ending, {
      flow: 'withdraw',
      attempt_id: attemptId,
      request_id: submittedRequestId,
      venue: platform,
      outcome: isConfirmed ? 'confirmed' : submissionStatus,
      evidence: 'provider_status',
      destination_chain_id: destinationChainId,
    });
  }, [submissionStatus, submittedRequestId, platform, destinationChainId]);

  return {
    /** Only while it is for the present destination. */
    quote: current?.quote,
    isFetchingQuote: asking.isAsking,
    error,
    setError,
    getQuote,
    isBridging: isExecuting,
    isSubmitted: sent !== undefined,
    /** The transfer that has left, as far as Relay has told. */
    submitted: sent,
    terms,
    platform,
    submittedRequestId,
    submittedQuote,
    /** In dollars. */
    submittedAmount: terms && formatRawAmount(terms.amount, VENUE_CASH_DECIMALS[platform]),
    submissionStatus,
    isCheckingStatus,
    destinationName,
    /** Only dollars on Base can go on to a bank. */
    canCashOut: terms?.destinationChainId === chainIdMap.base,
    /** Sends what the quote is for. An old quote is renewed instead, for the person to look at. */
    async executeBridge(): Promise<void> {
      if (!current || isExecuting) return;
      const { quote, request, amount } = current;
      if (!isRelayQuoteFresh(quote)) return getQuote(amount);
      setError(undefined);
      setSubmittedQuote(quote);
      const { currency, amountFormatted: arriving } = quote.details.currencyOut;
      const { symbol = 'USDC' } = currency ?? {};
      const label = {
        amount,
        fromToken: t('withdraw.cash', 'Cash'),
        toToken: t('withdraw.tokenOn', '{{symbol}} on {{chain}}', { symbol, chain: destinationName }),
        arriving,
      };
      await transfer.send({ quote, request, ...payFrom(quote, request), label }, hear);
    },
    /** Asks Relay about a transfer that takes long. */
    async checkStatus(): Promise<void> {
      if (!sent?.requestId || isCheckingStatus) return;
      setCheckingStatus(true);
      void track(ANALYTICS_EVENTS.FLOW_RECOVERY_REQUESTED, {
        flow: 'withdraw',
        attempt_id: attemptId,
        recovery_action: 'check_status',
      });
      setError(undefined);
      if (!(await transfer.check(sent))) setError(describeNoAnswer());
      setCheckingStatus(false);
    },
    resetQuote(): void {
      if (isExecuting) return;
      asking.clear();
      setError(undefined);
    },
    /** Makes room for another withdrawal. */
    startAgain(): void {
      asking.clear();
      setError(undefined);
      transfer.reset();
    },
  };
}

const nameDestination = (wanted: number): string =>
  DESTINATION_OPTIONS.find(({ chainId }) => chainId === wanted)?.chainName ??
  t('withdraw.destination', 'Destination');

const describeNoAnswer = () =>
  t('withdraw.noStatus', 'Status is not available yet. Check again before starting another transfer.');

const isExpected = (message: string): boolean =>
  /enter a valid amount|missing proxy address|missing wallet address|insufficient|user rejected|cancelled/i.test(
    message,
  );

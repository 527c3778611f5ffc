import { useEffect, useEffectEvent } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useOnReconnect } from '@/core/query/useOnReconnect';
import { isRelayQuoteFresh } from '@/features/transfers/relay/checkRelayQuote';
import { readRecipientProblem, useRecipientProblem } from '../recipient/recipientProblem';
import { useRecipientCountdown } from '../recipient/useRecipientCountdown';
import { useSendFlowStore } from '../sendFlowStore';
import { findCashAmountProblem } from './cashAmount';
import { buildCashSendRequest } from './cashSendQuote';
import { followCashSend } from './followCashSend';
import { useCashNetwork } from './useCashNetwork';
import { useCashSendContext } from './useCashSendContext';
import { useCashSendExecution } from './useCashSendExecution';
import { useCashSendQuote } from './useCashSendQuote';

/** One cash send, from its review to its outcome. */
export function useCashReviewStep() {
  const flow = useSendFlowStore(
    useShallow(({ amountStr, recipient, chain }) => ({ amountUsd: amountStr, recipient, chain })),
  );
  const { amountUsd, recipient, chain } = flow;
  const network = useCashNetwork(chain);
  const { proxyAddress, useDepositAddress } = useCashSendContext();
  const execution = useCashSendExecution();
  const input = {
    amountUsd,
    recipientAddress: recipient?.address ?? null,
    network,
    proxyAddress,
    useDepositAddress,
  };
  const isUnderWay = execution.status === 'signing' || execution.hasLeft;
  const quote = useCashSendQuote({ ...input, enabled: !isUnderWay });
  const countdown = useRecipientCountdown();
  const problem = useRecipientProblem();
  const amountProblem = findCashAmountProblem(amountUsd, network);

  const renewQuote = useEffectEvent(quote.refresh);
  useEffect(() => {
    if (quote.status === 'expired') renewQuote();
  }, [quote.status]);

  const askAgain = () => {
    execution.reset();
    quote.refresh();
  };
  useOnReconnect(() => {
    if (quote.status === 'error') askAgain();
  });

  async function handleConfirm(): Promise<void> {
    const request = buildCashSendRequest(input);
    if (!quote.quote || !request || !network || amountProblem || readRecipientProblem()) return;
    // Timers stand still while the app is away.
    if (!isRelayQuoteFresh(quote.quote)) return quote.refresh();
    await execution.execute(
      { quote: quote.quote, request, network, recipientLabel: recipient?.label ?? null },
      followCashSend(useSendFlowStore.getState(), network),
    );
  }

  return {
    ...flow,
    network,
    quote,
    execution,
    countdown,
    problem,
    amountProblem,
    canConfirm:
      quote.status === 'ready' && !problem && !amountProblem && countdown.secondsLeft === 0 && !isUnderWay,
    handleConfirm,
    askAgain,
  };
}

export type CashReview = ReturnType<typeof useCashReviewStep>;

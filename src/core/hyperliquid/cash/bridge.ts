/** The way out of the exchange: a quote of the Relay bridge, and the steps that it asks of the person's wallet. */
import * as v from 'valibot';
import { isRecord, readRecord } from '@/core/records';
import { type Translate, translate } from '@/core/translate';
import { RelaySteps } from '@/core/wallet/secure/relay/quoteSteps';
import { reviewRelaySteps } from '@/core/wallet/secure/relay/reviewRelaySteps';
import type { RelayStepItem } from '@/core/wallet/secure/relaySteps';
import { secureRelayService } from '@/core/wallet/secure/secureRelayService';
import { noteSigner } from '../secure/signerGuard';
import { HyperliquidOutcomeUnknownError } from '../secure/unknownOutcome';
import type { CashPlace } from './routes';
import { PERPS_USDC } from './usdc';

/** The exchange in the bridge's numbering. */
export const RELAY_HYPERLIQUID_CHAIN_ID = 1337;

export interface WithdrawDestination {
  destinationChainId: number;
  destinationCurrency: string;
  recipient: string;
}

/** The bridge counts the exchange's USDC in the same units of 0.00000001. */
export function relayQuoteRequest(
  user: string,
  units: bigint,
  destination: WithdrawDestination,
  originCurrency = PERPS_USDC,
) {
  return {
    user,
    originChainId: RELAY_HYPERLIQUID_CHAIN_ID,
    destinationChainId: destination.destinationChainId,
    originCurrency,
    destinationCurrency: destination.destinationCurrency,
    amount: String(units),
    tradeType: 'EXACT_INPUT',
    recipient: destination.recipient,
    protocolVersion: 'preferV2',
  } as const;
}

export type RelayQuoteRequest = ReturnType<typeof relayQuoteRequest>;

/** The bridge did not get the money. When it may have, the error is a `HyperliquidOutcomeUnknownError`. */
class BridgeNotSentError extends Error {
  override name = 'BridgeNotSentError';
  readonly broadcast = false;
}

const Quote = v.object({ steps: RelaySteps });

/** Where a quote takes the money from; nothing where it doesn't say. */
export function findPayingPlace(items: readonly RelayStepItem[]): CashPlace | undefined {
  for (const { data } of items) {
    const action = readRecord(readRecord(data)?.action);
    if (action?.type === 'usdSend') return 'perps';
    if (action?.type === 'spotSend') return 'spot';
    if (action?.type === 'sendAsset') {
      return readRecord(action.parameters)?.sourceDex === 'spot' ? 'spot' : 'perps';
    }
  }
  return undefined;
}

export const findPlaceOfQuote = (quote: unknown) => findPayingPlace(itemsToExecute(quote));

function itemsToExecute(quote: unknown): RelayStepItem[] {
  const read = v.safeParse(Quote, quote);
  return read.success ? read.output.steps.flatMap(({ items }) => items).filter(({ data }) => data) : [];
}

/**
 * Does a quote's items in order, each once, and stops at the first that is not a proven success. A quote that takes more
 * than was asked for does nothing.
 */
export async function executeRelayQuote(
  quote: unknown,
  request: RelayQuoteRequest,
  t: Translate = translate,
): Promise<void> {
  const items = itemsToExecute(quote);
  if (items.length === 0) {
    throw new BridgeNotSentError(
      t('hyperliquid.cash.emptyQuote', 'The bridge quote has nothing to execute.'),
    );
  }
  const work = noteSigner();
  const steps = await work.settle(reviewRelaySteps(items, request));
  let hasSentMoney = false;
  for (const step of steps) {
    const result = await work.settle(secureRelayService.executeRelayStep(step, request.originChainId));
    if (!result.success) {
      const reason = result.error || t('hyperliquid.cash.transactionFailed', 'Transaction failed');
      if (result.broadcast || hasSentMoney) throw new HyperliquidOutcomeUnknownError(new Error(reason));
      throw new BridgeNotSentError(reason);
    }
    // The other kind of item only authorises the bridge.
    hasSentMoney ||= isRecord(step.request.data) && 'action' in step.request.data;
  }
}

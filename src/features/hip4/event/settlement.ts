import type { Hip4Event, Hip4OutcomeMarket } from '@/core/hyperliquid/catalog/hip4Event';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import { parseNumeric } from '@/core/records';
import { t } from '@/ui/language';
import { deriveHip4Tradability } from '../trade/tradability';
import { formatEventPrice } from './eventTexts';

/**
 * Why an outcome will never trade again: it is settled, or its time is over. What may pass, such as an empty book, is
 * told where the trade is entered.
 */
export function findClosure(
  event: Hip4Event,
  outcome: Hip4OutcomeMarket | undefined,
  nowMs: number,
): 'settled' | 'expired' | undefined {
  const { reason } = deriveHip4Tradability({
    event,
    outcome,
    side: 'YES',
    action: 'buy',
    orderType: 'limit',
    nowMs,
  });
  return reason === 'settled' || reason === 'expired' ? reason : undefined;
}

/** What a share of YES has been paid, from 0 to 1; none while that is not known. */
function getYesPayout({ backendSettlement }: Hip4OutcomeMarket): number | undefined {
  const { yesPayout, fraction } = backendSettlement ?? {};
  const payout = parseNumeric(yesPayout ?? fraction);
  return payout !== undefined && payout >= 0 && payout <= 1 ? payout : undefined;
}

/** "Yes won", or what each side got. */
export function describeResult(market: Hip4OutcomeMarket): string {
  const payout = getYesPayout(market);
  const [yes, no] = [sayOutcome(market.sideNames[0], t), sayOutcome(market.sideNames[1], t)];
  if (payout === undefined) return t('hip4.result.settled', 'Settled');
  if (payout === 1 || payout === 0) {
    return t('hip4.result.winner', '{{side}} won', { side: payout === 1 ? yes : no });
  }
  return t('hip4.result.split', '{{yes}} paid {{yesPrice}}, {{no}} {{noPrice}}', {
    yes,
    yesPrice: formatEventPrice(payout),
    no,
    noPrice: formatEventPrice(1 - payout),
  });
}

/** The same for one of several outcomes. */
export function describeOutcomeResult(market: Hip4OutcomeMarket): string {
  const payout = getYesPayout(market);
  if (payout === 1) return t('hip4.result.cameTrue', 'Came true');
  return payout === 0 ? t('hip4.result.ruledOut', 'Ruled out') : describeResult(market);
}

/** The prices of a settled outcome are what it paid, whatever the exchange said last. */
export function getSettledPrices(market: Hip4OutcomeMarket): { yes: number; no: number } | undefined {
  const payout = market.backendStatus === 'settled' ? getYesPayout(market) : undefined;
  return payout === undefined ? undefined : { yes: payout, no: 1 - payout };
}

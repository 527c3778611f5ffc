/*
 * Reports an assistant trade when it is previewed and when it is submitted. Both events build
 * their common part in `describeTrade`, so a preview and a submission can be compared field by
 * field.
 */
import { ANALYTICS_EVENTS } from '../events';
import { track } from '../track';

export interface AskNuvraTrade {
  /** The trading venue, such as "polymarket". */
  platform: string;
  orderMode: string;
  sizeUnit: string;
  outcomeSide: string;
}

export function trackAskNuvraTradePreviewed(
  trade: AskNuvraTrade & { quoteExecutable: boolean },
): Promise<void> {
  return track(ANALYTICS_EVENTS.ASK_NUVRA_TRADE_PREVIEWED, {
    ...describeTrade(trade),
    quote_executable: trade.quoteExecutable,
  });
}

export function trackAskNuvraTradeSubmitted(
  /** Null where the platform has not said it. */
  trade: AskNuvraTrade & { status: string | null; fillState: string | null },
): Promise<void> {
  // A null status or fill state is passed on as null, not left out.
  return track(ANALYTICS_EVENTS.ASK_NUVRA_TRADE_SUBMITTED, {
    ...describeTrade(trade),
    status: trade.status,
    fill_state: trade.fillState,
  });
}

/**
 * `track` also copies a trading venue given as `platform` into `venue`.
 */
function describeTrade({ platform, orderMode, sizeUnit, outcomeSide }: AskNuvraTrade) {
  return {
    feature: 'ask_nuvra',
    platform,
    order_mode: orderMode,
    size_unit: sizeUnit,
    outcome_side: outcomeSide,
  };
}

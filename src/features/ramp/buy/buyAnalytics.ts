import { ANALYTICS_EVENTS, track } from '@/core/analytics';
import type { UnknownRecord } from '@/core/records';

/** Goes with every event of the buy flow. */
export interface BuyFlowAnalyticsContext extends UnknownRecord {
  flow: 'deposit';
  feature: 'trade';
  deposit_context: 'on_ramp';
  provider: string | null;
  token_symbol: string | null;
  chain: string | null;
  fiat_currency: string;
  payment_method: string | null;
  amount_fiat: number | null;
}

const EVENTS = {
  viewed: ANALYTICS_EVENTS.FLOW_STEP_VIEWED,
  completed: ANALYTICS_EVENTS.FLOW_STEP_COMPLETED,
  failed: ANALYTICS_EVENTS.FLOW_FAILED,
};

export type TrackBuyStep = (event: keyof typeof EVENTS, step: string, extra?: UnknownRecord) => void;

/** Events of one moment of the flow; what `extra` says counts over the context. */
export const createBuyTracker =
  (context: BuyFlowAnalyticsContext): TrackBuyStep =>
  (event, step, extra) => {
    void track(EVENTS[event], { ...context, step, ...extra });
  };

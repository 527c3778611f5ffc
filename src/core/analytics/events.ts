/** Every event name of the app in one place; features never spell one themselves. */
const eventNames = [
  'action_started',
  'action_completed',
  'action_failed',
  'app_error',
  'flow_submitted',
  'flow_pending',
  'flow_exited',
  'flow_recovery_requested',
  'auth_signed_out',
  'bookmark_changed',
  'preference_changed',
  'notification_opened',
  'deep_link_received',
  'deep_link_replayed',
  'share_outcome',
  'app_session_started',
  'screen_viewed',
  'tab_selected',
  'cta_clicked',
  'sheet_opened',
  'search_opened',
  'search_performed',
  'search_empty_result',
  'search_result_selected',
  'filter_changed',
  'flow_started',
  'flow_step_viewed',
  'flow_step_completed',
  'flow_completed',
  'flow_failed',
  'flow_abandoned',
  'ramp_checkout_completed',
  'ramp_order_committed',
  'ramp_funds_settled',
  'ramp_settlement_failed',
  'auth_login_completed',
  'guest_mode_entered',
  'guest_converted',
  'activation_milestone_reached',
  'ask_nuvra_prompt_sent',
  'ask_nuvra_answer_completed',
  'ask_nuvra_answer_failed',
  'ask_nuvra_citation_opened',
  'ask_nuvra_market_opened',
  'ask_nuvra_action_opened',
  'ask_nuvra_interaction_selected',
  'ask_nuvra_trade_previewed',
  'ask_nuvra_trade_submitted',
  'ask_nuvra_response_rated',
  'social_feed_viewed',
  'social_feed_scope_changed',
  'social_post_impression',
  'social_profile_opened',
  'social_follow_requested',
  'social_follow_changed',
  'social_follow_failed',
  'social_discussion_opened',
  'social_tail_intent_started',
  'social_leaderboard_preview_viewed',
  'social_leaderboard_preview_opened',
  'social_trader_talk_preview_viewed',
  'social_trader_talk_opened',
  'social_stance_reaction_changed',
  'social_public_record_viewed',
  'social_public_record_timeframe_changed',
  'social_analyst_leaderboard_viewed',
  'social_analyst_filter_changed',
  'social_analyst_profile_opened',
  'social_trader_search_viewed',
  'social_trader_search_result_opened',
  'social_trader_search_follow_requested',
  'social_thesis_composer_viewed',
  'social_thesis_publish_requested',
  'social_thesis_published',
  'social_thesis_dismissed',
  'social_catalyst_viewed',
  'social_catalyst_action',
  'social_catalyst_preference_changed',
  'social_digest_viewed',
  'social_digest_preference_changed',
  'social_digest_item_opened',
  'social_xp_progress_viewed',
  'social_counter_signal_submission',
  'chat_message_send_requested',
  'chat_message_delivered',
  'chat_message_failed',
] as const;

/**
 * The union is taken from the list itself, so a name added there joins both this type and the keys
 * of the object below.
 */
type AnalyticsEvent = (typeof eventNames)[number];

/** `ANALYTICS_EVENTS.FLOW_COMPLETED` is "flow_completed", and so on for every event. */
export const ANALYTICS_EVENTS = Object.fromEntries(eventNames.map((name) => [name.toUpperCase(), name])) as {
  /**
   * Object.fromEntries loses the link between key and value, so the cast restores it: each key is
   * typed as the uppercase form of exactly one name. It must match the toUpperCase call above,
   * because the compiler does not check one against the other.
   */
  readonly [Name in AnalyticsEvent as Uppercase<Name>]: Name;
};

/**
 * Having one of these statuses means the order was committed, even if it failed afterwards.
 */
const committedRampStatuses = new Set(['processing', 'completed', 'failed']);

/** The events that a status change of a ramp order stands for, in order. */
export function getRampLifecycleEvents(
  previousStatus: string | null | undefined,
  nextStatus: string,
): AnalyticsEvent[] {
  // Seeing the same status again yields nothing, so a repeated update is not counted twice.
  if (previousStatus === nextStatus) return [];
  const events: AnalyticsEvent[] = [];
  // Commitment is reported on the step from outside the set into it. A missing previous status
  // counts as outside, so an order first seen as "completed" yields both the commitment and the
  // settlement.
  if (!committedRampStatuses.has(previousStatus ?? '') && committedRampStatuses.has(nextStatus)) {
    events.push(ANALYTICS_EVENTS.RAMP_ORDER_COMMITTED);
  }
  // Decided apart from the commitment: "pending" to "failed" gives committed, then settlement
  // failed, while "failed" to "completed" gives only settled. Other statuses, such as "refunded",
  // add nothing.
  if (nextStatus === 'completed') events.push(ANALYTICS_EVENTS.RAMP_FUNDS_SETTLED);
  else if (nextStatus === 'failed') events.push(ANALYTICS_EVENTS.RAMP_SETTLEMENT_FAILED);
  return events;
}

export type ActivationMilestone = 'first_funding' | 'first_trade';

/**
 * Completed flows that count as a trade; a flow not listed here, such as "withdraw", reaches no
 * milestone. The set holds unknown values so that an unchecked property can be looked up without a
 * cast.
 */
const tradeFlows = new Set<unknown>([
  'swap',
  'prediction_buy',
  'prediction_purchase',
  'prediction_sell',
  'prediction_combo',
  'sports_bet',
  'copy_trading',
  'perps_order',
  'spot_trade',
  'hip4_trade',
  'up_or_down',
]);

/** The milestone that an event proves, if any. */
export function getActivationMilestoneForEvent(
  event: string,
  properties: Readonly<Record<string, unknown>>,
): ActivationMilestone | null {
  // Only money coming in is funding. An offramp settlement falls through to the next check and
  // gives null there, since it is not a completed flow.
  if (event === ANALYTICS_EVENTS.RAMP_FUNDS_SETTLED && properties.direction === 'onramp')
    return 'first_funding';
  // Beyond this point the event is a completed flow with a confirmed outcome; one that ended as
  // "refunded" has been turned away.
  if (event !== ANALYTICS_EVENTS.FLOW_COMPLETED || properties.outcome !== 'confirmed') return null;
  if (properties.flow === 'deposit') return 'first_funding';
  return tradeFlows.has(properties.flow) ? 'first_trade' : null;
}

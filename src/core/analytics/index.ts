/**
 * Product events and reports of handled errors. `useScreenAnalytics` needs the router and is imported from
 * its own file, so that everything else stays free of screens.
 */
export { createAnalyticsId, getAnalyticsErrorOccurrenceId } from './analyticsId';
export { flushAnalytics, getAnalyticsDeliveryHealth } from './delivery/deliveryQueue';
export { analyticsErrorCategory } from './errors/errorCategory';
export { captureHandledError, toError } from './errors/handledErrors';
export { ANALYTICS_EVENTS, getActivationMilestoneForEvent, getRampLifecycleEvents } from './events';
export { markGuestConversionStarted, trackGuestConversionCompleted } from './guestConversion';
export {
  captureAnalyticsContext,
  identify,
  initAnalytics,
  renewAnalyticsSession,
  resetAnalyticsIdentity,
} from './identity';
export { trackActivationMilestone } from './milestones';
export { track, trackCta, trackFilterChange, trackFlowStep } from './track';
export * from './trackers/assistant';
export * from './trackers/chat';
export { trackOperation } from './trackers/operation';
export * from './trackers/search';
export * from './trackers/social';
export * from './trackers/socialViews';
export { getFeatureForPath, getTabForPath, normalizeRoutePath } from './visits/routes';
export { useAppSessionAnalytics } from './visits/useAppSessionAnalytics';

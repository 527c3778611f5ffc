/*
 * Checks the table of event names and the two functions that derive meaning from events: ramp
 * status changes to events, and events to activation milestones. The cases are plain inputs and
 * results, with no mocks or shared state.
 */
import { ANALYTICS_EVENTS, getActivationMilestoneForEvent, getRampLifecycleEvents } from './events';

// Adding or removing an event name means changing this number too.
test('every event is found by its name in capitals', () => {
  expect(Object.keys(ANALYTICS_EVENTS)).toHaveLength(86);
  expect(ANALYTICS_EVENTS.ASK_NUVRA_PROMPT_SENT).toBe('ask_nuvra_prompt_sent');
});

// A failed order was already committed, so its later completion only settles the funds.
test.each([
  ['pending', 'processing', ['ramp_order_committed']],
  ['pending', 'completed', ['ramp_order_committed', 'ramp_funds_settled']],
  ['processing', 'completed', ['ramp_funds_settled']],
  ['processing', 'failed', ['ramp_settlement_failed']],
  ['failed', 'completed', ['ramp_funds_settled']],
  ['completed', 'completed', []],
  ['processing', 'refunded', []],
])('a ramp order that goes from %s to %s', (previous, next, events) => {
  expect(getRampLifecycleEvents(previous, next)).toEqual(events);
});

// The outcome "confirmed" proves nothing unless the event is flow_completed.
test.each([
  ['ramp_funds_settled', { direction: 'onramp' }, 'first_funding'],
  ['ramp_funds_settled', { direction: 'offramp' }, null],
  ['flow_completed', { flow: 'deposit', outcome: 'confirmed' }, 'first_funding'],
  ['flow_completed', { flow: 'perps_order', outcome: 'confirmed' }, 'first_trade'],
  ['flow_completed', { flow: 'perps_order', outcome: 'refunded' }, null],
  ['flow_completed', { flow: 'withdraw', outcome: 'confirmed' }, null],
  ['flow_failed', { flow: 'swap', outcome: 'confirmed' }, null],
])('%s with %j reaches %s', (event, properties, milestone) => {
  expect(getActivationMilestoneForEvent(event, properties)).toBe(milestone);
});

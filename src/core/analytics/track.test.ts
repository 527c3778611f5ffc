/*
 * Sends events through the app that `startApp` builds and checks what reaches a sandbox: whose id
 * each event carries, which properties get through, and what is sent only once. Every test begins
 * with cleared `localStorage` and a newly connected sandbox. Calling `startApp` again inside a
 * test plays a restart, because the new app finds what the earlier one left in storage. Order
 * matters throughout, since an event takes the identity that holds when `track` is called.
 */
import { type ConnectedSandbox, connectSandbox } from '../../../jest/sandbox';
import { arrived, arrivedNames, goOffline, startApp } from './startedApp.fixture';

let sandbox: ConnectedSandbox;

beforeEach(() => {
  // The anonymous id lives in `localStorage`, so without this a test would inherit the guest of
  // the one before it.
  localStorage.clear();
  sandbox = connectSandbox();
});
afterEach(() => sandbox.disconnect());

/**
 * Keeps duplicates and the order of arrival; an event that never arrived gives an empty list.
 */
const idsOf = (name: string) =>
  arrived(sandbox)
    .filter(({ event }) => event === name)
    .map(({ distinct_id }) => distinct_id);

test('an event carries who, when and where, and nothing private', async () => {
  const { track } = startApp();
  const before = Date.now();
  // "polymarket" is no device platform, so it arrives as `venue`, while `platform` holds the
  // device's own. The error text is reduced to the category "timeout".
  await track('cta_clicked', {
    cta: 'buy',
    platform: 'polymarket',
    error: 'Request timeout',
    email: 'a@b.io',
  });
  // "ios" is a device platform, so no `venue` is added. "no_route" looks like a code, so it stays
  // as the reason and is not taken for an error.
  await track('cta_clicked', { platform: 'ios', reason: 'no_route' });
  // A reason written as a sentence is treated as an error: its category travels and the sentence
  // does not.
  await track('cta_clicked', { reason: 'User rejected it' });
  const [first, second, third] = arrived(sandbox);
  expect(first?.distinct_id).toMatch(/^anon_[\da-f-]{36}$/);
  expect(Date.parse(first?.timestamp ?? '')).toBeGreaterThanOrEqual(before);
  expect(first?.properties).toMatchObject({
    cta: 'buy',
    platform: 'android',
    venue: 'polymarket',
    error_category: 'timeout',
    environment: 'production',
    analytics_schema_version: 2,
    event_source: 'mobile',
    $process_person_profile: false,
    $session_id: expect.stringMatching(/^[\da-f-]{36}$/),
  });
  // `toMatchObject` ignores extra keys, so absent properties need checks of their own.
  expect(first?.properties).not.toHaveProperty('error');
  expect(first?.properties).not.toHaveProperty('email');
  expect(second?.properties).toMatchObject({ reason: 'no_route' });
  expect(second?.properties).not.toHaveProperty('venue');
  expect(second?.properties).not.toHaveProperty('error_category');
  expect(third?.properties).toMatchObject({ error_category: 'cancelled_or_rejected' });
  expect(third?.properties).not.toHaveProperty('reason');
});

test('the anonymous id outlives a restart, and nothing is sent by a build without the settings', async () => {
  const unconfigured = startApp({ configured: false });
  await unconfigured.track('cta_clicked');
  await unconfigured.identify('person-1');
  expect(arrived(sandbox)).toEqual([]);

  // Two starts share one storage, so the second must find the id that the first one saved.
  await startApp().track('cta_clicked');
  await startApp().track('cta_clicked');
  const [first, second] = idsOf('cta_clicked');
  expect(first).toBe(second);
  expect(localStorage.getItem('async:nuvra.analytics.anonymous_id')).toBe(first);
});

test('an event belongs to the person of its moment, however late it is sent', async () => {
  const { track, identify, resetAnalyticsIdentity } = startApp();
  const goOnline = goOffline();
  // None of these calls waits for the one before, so each has to take its identity at once. The
  // number 0 is a real person and arrives as "0", while null and the empty string identify nobody
  // and add no `$identify` event.
  const done = [
    track('screen_viewed'),
    identify(0, { wallet_type: 'mpc' }),
    track('tab_selected'),
    identify(0, { wallet_type: 'seed' }),
    resetAnalyticsIdentity(),
    track('search_opened'),
    identify('person-2'),
    identify(null),
    identify(''),
  ];
  // Everything settles while still offline, so no call waits for a network.
  await Promise.all(done);
  goOnline();
  // A newly started app does the sending, which shows that the queue outlives the one that filled
  // it.
  await startApp().flushAnalytics(true);

  const [guest] = idsOf('screen_viewed');
  const [nextGuest] = idsOf('search_opened');
  expect(nextGuest).toMatch(/^anon_/);
  expect(nextGuest).not.toBe(guest);
  expect(idsOf('tab_selected')).toEqual(['0']);
  // The guest's id is attached when person 0 first signs in, not when the same person is
  // identified again. After the reset, person-2 is linked to the new guest, not to the old one.
  const identified = arrived(sandbox).filter(({ event }) => event === '$identify');
  expect(
    identified.map(({ distinct_id, properties }) => [distinct_id, properties.$anon_distinct_id]),
  ).toEqual([
    ['0', guest],
    ['0', undefined],
    ['person-2', nextGuest],
  ]);
  expect(identified[1]?.properties).toMatchObject({
    $set: { wallet_type: 'seed' },
    $process_person_profile: true,
  });
  const sessions = arrived(sandbox).map(({ properties }) => properties.$session_id);
  // There are two sessions because there is one reset; identifying somebody does not begin
  // another.
  expect(new Set(sessions).size).toBe(2);
});

test('an error that cannot be read disturbs nobody', async () => {
  // `track` describes the event inside its `try`, so a getter that throws cannot reach the caller.
  const error = Object.defineProperty(new Error(), 'message', {
    get() {
      throw new TypeError('revoked');
    },
  });
  await expect(startApp().track('action_failed', { error })).resolves.toBeUndefined();
});

test('storage that cannot be read never stops an event', async () => {
  // Only the anonymous id fails to load; other keys look merely absent.
  const read = jest.spyOn(Storage.prototype, 'getItem').mockImplementation((key) => {
    if (key.includes('anonymous_id')) throw new Error('unreadable');
    return null;
  });
  await startApp().track('cta_clicked');
  await startApp().track('cta_clicked');
  read.mockRestore();
  const [first, second] = idsOf('cta_clicked');
  expect(first).toMatch(/^anon_/);
  // With no readable id, each start makes up its own guest instead of dropping the event.
  expect(second).not.toBe(first);
});

test('a milestone is recorded once for each person and installation', async () => {
  const { track, trackActivationMilestone } = startApp();
  const deposit = { flow: 'deposit', outcome: 'confirmed' };
  // Two equal deposits at the same moment both count as events but must yield one milestone
  // between them.
  await Promise.all([track('flow_completed', deposit), track('flow_completed', deposit)]);
  await track('flow_completed', { flow: 'withdraw', outcome: 'confirmed' });
  await startApp().track('flow_completed', deposit);
  // A function, so that the later check sees what has arrived since.
  const milestones = () => arrived(sandbox).filter(({ event }) => event === 'activation_milestone_reached');
  expect(milestones().map(({ properties }) => properties)).toEqual([
    expect.objectContaining({
      milestone: 'first_funding',
      source_event: 'flow_completed',
      source_flow: 'deposit',
      evidence: 'client_observed',
      deduplication_scope: 'installation_user',
    }),
  ]);
  await trackActivationMilestone('first_trade', { flow: 'swap' });
  expect(milestones()).toHaveLength(2);
});

test('a guest who signs in is counted once, with what led them there', async () => {
  const { markGuestConversionStarted, trackGuestConversionCompleted, resetAnalyticsIdentity } = startApp();
  // Completing a conversion that was never started sends nothing.
  await trackGuestConversionCompleted();
  await markGuestConversionStarted({ source: 'market', email: 'a@b.io' });
  // Another start completes it, so the marked source must have been stored; it is merged with the
  // `wallet_type` given here.
  await Promise.all([startApp().trackGuestConversionCompleted({ wallet_type: 'mpc' })]);
  await trackGuestConversionCompleted();
  expect(arrivedNames(sandbox)).toEqual(['guest_converted']);
  expect(arrived(sandbox)[0]?.properties).toMatchObject({ source: 'market', wallet_type: 'mpc' });

  await markGuestConversionStarted({ source: 'market' });
  // A reset discards the pending conversion, so the completion after it adds no event.
  await resetAnalyticsIdentity();
  await trackGuestConversionCompleted();
  expect(arrivedNames(sandbox)).toEqual(['guest_converted']);
});

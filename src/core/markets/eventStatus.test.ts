/*
 * Checks how an event's state and end date become its badge and time left, and what its title and
 * tags yield. The clock is frozen at `NOW` around each test, and end dates are written as hours
 * from it. No test passes a time, so the expected labels hold as long as `serverNow` follows the
 * faked clock.
 */
import { extractCategory, isUpOrDownEvent } from './eventFacts';
import { getEventStatusInfo, getTimeRemaining, resolveEventStatus } from './eventStatus';
import { aMarket, anEvent } from './market.fixture';

const NOW = Date.parse('2026-03-01T12:00:00Z');
const HOUR = 3_600_000;
const inHours = (hours: number) => new Date(NOW + hours * HOUR).toISOString();

beforeEach(() => jest.useFakeTimers({ now: NOW }));
afterEach(() => jest.useRealTimers());

// Units round down: 6 days and 23 hours are 167 hours, floor(167 / 24) = 6, so "6d"; 20 days give
// floor(20 / 7) = 2, so "2w".
test.each([
  [59 / 60, '59m', true],
  [23.99, '23h', true],
  [24, '1d', false],
  [6 * 24 + 23, '6d', false],
  [7 * 24, '1w', false],
  [20 * 24, '2w', false],
])('%d hours left read "%s"', (hours, label, isClosingSoon) => {
  expect(getTimeRemaining(inHours(hours))).toEqual({ label, isClosingSoon });
});

test('status: resolved, closed, waiting for its result, closing soon, open', () => {
  const read = (event: Parameters<typeof anEvent>[0], market?: Parameters<typeof aMarket>[0]) =>
    getEventStatusInfo(anEvent(event), market && aMarket(market)).status;
  expect(read({ status: 'closed' })).toBe('resolved');
  // The market's state is asked before the date, so a passed end date doesn't turn this into
  // waiting.
  expect(read({ endDate: inHours(-1) }, { tradingActive: false })).toBe('closed');
  expect(read({ endDate: inHours(-1) }, {})).toBe('awaiting_resolution');
  // The fixture event has no end date, so the market's counts.
  expect(read({}, { endDate: inHours(2) })).toBe('closing_soon');
  expect(read({ endDate: inHours(48) })).toBe('open');
  // An unreadable date becomes NaN, which fails both comparisons and leaves the event open.
  expect(read({ endDate: 'soon' })).toBe('open');
  expect(resolveEventStatus(anEvent({ endDate: inHours(-1) }))).toBe('open');
});

test('up-or-down rounds are known by their title', () => {
  const isRound = (title: string) => isUpOrDownEvent({ title });
  expect(isRound('Bitcoin Up or Down - May 5, 3PM ET')).toBe(true);
  expect(isRound('bitcoin up or down on May 5')).toBe(true);
  // Some text must stand before "Up", and a dash or "on" with more text after "Down".
  expect(isRound('Up or Down - May 5')).toBe(false);
  expect(isRound('Bitcoin Up or Down')).toBe(false);
});

test('the first tag that says something is the category', () => {
  expect(extractCategory(anEvent({ tags: ['', 'Sports'], category: 'Other' }))).toBe('Sports');
  expect(extractCategory(anEvent({ category: '' }))).toBe('General');
});

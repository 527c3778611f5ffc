/*
 * Checks the pure functions behind the rules sheet with small literals, then the sheet itself in a
 * rendered app. The first and the last test take their event from the sandbox world, where a
 * market is found by its slug. The last one makes the venue's read fail, looks at what remains on
 * screen, and lets a retry succeed.
 */
import { needMarket } from '@sandbox/world/markets/marketViews.ts';
import { startFastClock } from '@test/clock';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { unifiedEventQueryOptions } from '@/core/markets/priceHistory';
import { queryClient } from '@/core/query';
import { getMarketRules, getOfficialRulesUrl, getRulesTags, selectRulesMarket } from './marketRules';
import { type MarketRulesSheetPayload, openMarketRules } from './rulesSheet';
import { mergeVenueRules } from './venueRules';

/**
 * The event's slug, and also the prefix of the market slugs that are looked up below.
 */
const MAYOR = 'who-will-be-the-next-mayor-of-port-halden';
/**
 * The limit for waits on the rendered sheet; two such waits in a row still fit into the time that
 * one test has.
 */
const SLOW = { timeout: 15_000 };

jest.setTimeout(60_000);
afterEach(() => jest.restoreAllMocks());

test('the rules market is the one that holds the token, on either side', async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  const { markets } = await queryClient.fetchQuery(unifiedEventQueryOptions(MAYOR));
  for (const { tokenIds, conditionId } of needMarket(sandbox, `${MAYOR}-maren-oduya`).event.markets) {
    // A market has one token for each of its two sides, and both must lead to the same condition.
    expect(tokenIds.map((id) => selectRulesMarket(markets, id)?.chain.conditionId)).toEqual([
      conditionId,
      conditionId,
    ]);
  }
  // The id without its first character still resembles a real one, so a match on part of an id
  // would show here. Without a token the full event gives nothing, while a list cut down to one
  // market gives that market.
  expect(selectRulesMarket(markets, markets[0]?.outcomes[0]?.tokenId.slice(1))).toBeUndefined();
  expect(selectRulesMarket(markets)).toBeUndefined();
  expect(selectRulesMarket(markets.slice(2, 3))).toBe(markets[2]);
});

// The point in "2.5" does not end the sentence, and the criteria go before the description. In the
// second row the criteria equal the title once case and spaces are evened out, so the description
// speaks. In the third a blank and a repeated question leave no rule.
test.each([
  [{ resolutionCriteria: ' Yes if 2.5 mm fall. Else no. ', description: 'Other' }, 'Yes if 2.5 mm fall.'],
  [{ resolutionCriteria: 'THE  weather', description: 'Yes if it rains' }, 'Yes if it rains'],
  [{ resolutionCriteria: ' ', description: 'will it\nrain?' }, undefined],
])('of %j the answer is %s', (market, answer) => {
  expect(getMarketRules({ question: 'Will it rain?', ...market }, 'The weather').answer).toBe(answer);
});

test('tags are categories, each once, and slugs cannot change the address', () => {
  expect(getRulesTags(['Sports', 'sports', 'Popular', 'nonsense', 'politics'])).toEqual([
    'Sports',
    'Politics',
  ]);
  // The space, the slash and the ampersand come out encoded, so they stay inside the part of the
  // address they belong to. An empty slug counts as none.
  expect(getOfficialRulesUrl('a b/c', 'd&e')).toMatch(
    /^https:\/\/[^/]+\/event\/a%20b%2Fc\?marketSlug=d%26e$/,
  );
  expect(getOfficialRulesUrl('a', '')).toBeUndefined();
});

const known: MarketRulesSheetPayload = {
  marketTitle: 'Rain?',
  rules: 'Known rules. In full.',
  answer: 'Known rules.',
  sourceLabel: 'known.example',
  sourceUrl: 'https://known.example',
  closesLabel: 'Trading closes',
  venueLabel: 'Polymarket',
};

test("the venue's record wins only where it says something", () => {
  // The blank question leaves the title alone. The description equals "Rain?" apart from case, and
  // with no event title the market's title is what it is compared with, so it is no rule either.
  expect(mergeVenueRules(known, { conditionId: '0x1', question: ' ', description: 'rain?' })).toEqual(known);
  const market = {
    conditionId: '0x1',
    resolutionSource: 'The weather office',
    endDate: '2025-07-04T16:07:00Z',
  };
  // The time given is exactly the end date, which already counts as closed. 16:07 UTC is 12:07 in
  // New York in July. The new source has no link, and the old link must not stay beside its name.
  expect(mergeVenueRules(known, market, Date.parse(market.endDate))).toEqual({
    ...known,
    sourceLabel: 'The weather office',
    sourceUrl: undefined,
    closesLabel: 'Trading closed',
    closesAt: 'Jul 4, 12:07 PM ET',
  });
});

test("the sheet keeps what the page knew through a failed read, and shows the venue's rules after a retry", async () => {
  startFastClock();
  // Turns the null of a missing element into undefined, because toBeDefined would accept null.
  const find = (name: string) => screen.queryByTestId(`prediction.rules.${name}`) ?? undefined;
  const { sandbox } = await renderApp(null, { user: 'guest' });
  const { conditionId, question, slug, event } = needMarket(sandbox, `${MAYOR}-ines-carvalho`);
  // The fault does not wear off, so the query's own retry fails as well and the error shows until
  // the faults are cleared.
  sandbox.faults.add({
    kind: 'error',
    status: 503,
    path: /\/prediction-markets(\/markets)?$/,
    times: Number.POSITIVE_INFINITY,
  });
  await act(() => openMarketRules({ ...known, eventSlug: event.slug, conditionId }));
  await waitFor(() => expect(find('error')).toBeDefined(), SLOW);
  expect(find('text')?.textContent).toBe(known.rules);
  expect(find('venue')?.getAttribute('role')).toBeNull();
  expect(find('ask')).toBeUndefined();

  sandbox.faults.clear();
  // Takes the last match in document order, as the same words may stand elsewhere on the page.
  fireEvent.click(screen.getAllByText('Try again').at(-1) as HTMLElement);
  await waitFor(() => expect(find('text')?.textContent).toBe(event.description), SLOW);
  expect(find('header')?.textContent).toContain(question);
  expect(find('error')).toBeUndefined();

  // Stands in for the browser's window.open and returns an object, so the caller sees a window
  // that did open.
  const open = jest.spyOn(window, 'open').mockReturnValue({} as Window);
  expect(find('venue')?.getAttribute('aria-label')).toBe('Official rules, Polymarket');
  fireEvent.click(find('venue') as HTMLElement);
  expect(open).toHaveBeenCalledWith(
    expect.stringContaining(`/event/${event.slug}?marketSlug=${slug}`),
    '_blank',
  );
});

/*
 * Renders the catalog's cards, rows, chips and selectors and checks them through their accessible
 * roles and names, as a screen reader would meet them. Most tests render once and then rerender
 * with changed props, so later expectations build on the same mounted tree. Haptics are replaced
 * by a mock whose selection calls are counted, and that count is shared by the tests and cleared
 * before each one.
 */
import { fireEvent, screen } from '@testing-library/react';
import { renderSettled } from '@/ui/controls/renderSettled';
import { toCompetitionItem } from '../competitions';
import { ExploreModule } from '../ExploreModule';
import { SportSelector } from '../SportSelector';
import { CatalogLeagueRow } from './CatalogLeagueRow';
import { CatalogSectionHeader } from './CatalogSectionHeader';
import { FeaturedCompetitionBanner } from './FeaturedCompetitionBanner';
import { FilterChips } from './FilterChips';
import { ListEmpty } from './ListEmpty';
import { PopularCompetitionCard } from './PopularCompetitionCard';
import { SportsCard } from './SportsCard';
import { getSportGlyph } from './sportGlyph';

const mockSelection = jest.fn();
// Jest lifts this call above the imports, so the factory can run before the constant above has its
// value. The arrow function around the mock puts off reading it until a selection really happens.
jest.mock('@/platform/haptics', () => ({
  impact: () => undefined,
  notification: () => undefined,
  selection: () => mockSelection(),
}));
beforeEach(() => mockSelection.mockClear());

/**
 * The query throws unless exactly one element has this role and name, so each press also checks
 * that the control exists and is unique.
 */
const press = (name: string | RegExp, role = 'button') => fireEvent.click(screen.getByRole(role, { name }));

// An id needs only to contain a clue, in any case: "ncaa-football" holds "football" and
// "ice-hockey" holds "hockey". A missing id falls through to the trophy.
test.each([
  ['Basketball', 'basketball'],
  ['baseball', 'baseball'],
  ['ncaa-football', 'football'],
  ['ice-hockey', 'hockey-sticks'],
  ['soccer', 'soccer'],
  [undefined, 'trophy'],
])('the glyph of %p is %s', (sportId, glyph) => {
  expect(getSportGlyph(sportId)).toBe(glyph);
});

test.each([
  ['Explore', FeaturedCompetitionBanner],
  ['Open', PopularCompetitionCard],
  ['Open', CatalogLeagueRow],
])('"%s" opens a competition; its bookmark is a button of its own', async (verb, Card) => {
  const [open, toggle] = [jest.fn(), jest.fn()];
  const item = toCompetitionItem({ leagueId: 'epl' });
  const props = { onPress: open, onToggleFavorite: toggle };
  const { rerender } = await renderSettled(<Card item={item} isFavorite={false} {...props} />);
  // The bookmark is pressed first, so the counts [0, 1] prove that its press does not also open
  // the competition around it.
  press('Save Premier League to watchlist');
  expect([open.mock.calls.length, toggle.mock.calls.length]).toEqual([0, 1]);
  press(`${verb} Premier League`);
  expect([open.mock.calls.length, toggle.mock.calls.length]).toEqual([1, 1]);
  rerender(<Card item={item} isFavorite {...props} />);
  screen.getByRole('button', { name: 'Remove Premier League from watchlist' });
  // Without a league id there is nothing to save, so the bookmark goes and just the opening button
  // is left.
  rerender(<Card item={{ ...item, leagueId: '' }} isFavorite {...props} />);
  expect(screen.getAllByRole('button')).toHaveLength(1);
});

test('a sport says how many leagues it has', async () => {
  const sport = { id: 'soccer', name: 'Soccer', leagueCount: 12, isFallback: false };
  const { rerender } = await renderSettled(<SportsCard sport={sport} onPress={jest.fn()} />);
  expect(screen.getByRole('button', { name: 'Open Soccer leagues' })).toHaveTextContent('12 leagues');
  rerender(<SportsCard sport={{ ...sport, leagueCount: 1 }} onPress={jest.fn()} />);
  screen.getByText('1 league');
  rerender(<SportsCard sport={{ ...sport, leagueCount: 0 }} onPress={jest.fn()} />);
  screen.getByText('Browse');
});

test('headers and empty lists have a button only when it leads somewhere', async () => {
  const { rerender } = await renderSettled(<CatalogSectionHeader title="Popular" />);
  // The query form is used here because it returns null when nothing matches, where the get form
  // would throw.
  expect(screen.queryByRole('button')).toBeNull();
  rerender(<CatalogSectionHeader title="Popular" onSeeAll={jest.fn()} seeAllLabel="More" />);
  screen.getByRole('button', { name: 'More Popular' });
  rerender(<ListEmpty title="Nothing" subtitle="Here" />);
  expect(screen.queryByRole('button')).toBeNull();
  const clear = jest.fn();
  rerender(<ListEmpty title="Nothing" subtitle="Here" onClear={clear} />);
  press('Clear filters');
  expect(clear).toHaveBeenCalledTimes(1);
});

test('a filter that is on can be pressed again', async () => {
  const onChange = jest.fn();
  await renderSettled(
    <FilterChips options={[{ id: 'all', label: 'All' }]} activeId="all" onChange={onChange} />,
  );
  // The chip is already the active one, yet the press must reach the callback and be felt.
  press('Filter All');
  expect(onChange).toHaveBeenCalledWith('all');
  expect(mockSelection).toHaveBeenCalledTimes(1);
});

test('the shown sport tells of its press too, but is not felt', async () => {
  const onChange = jest.fn();
  const views = [
    { id: 'all', name: 'All' },
    { id: 'nba', name: 'Basketball' },
  ];
  await renderSettled(<SportSelector views={views} activeId="all" onChange={onChange} />);
  // "All" is the tab already shown: its press is reported, but the haptic count stays at 0 until
  // another tab is pressed.
  press('All', 'tab');
  expect(mockSelection).not.toHaveBeenCalled();
  press('Basketball', 'tab');
  expect(mockSelection).toHaveBeenCalledTimes(1);
  expect(onChange.mock.calls).toEqual([['all'], ['nba']]);
});

test.each([
  [0, '—'],
  [1234, '1,234'],
])('%d hot markets read %s', async (count, text) => {
  await renderSettled(
    <ExploreModule icon="flame" title="Hot markets" count={count} onPress={jest.fn()} testID="hot" />,
  );
  // The accessible name carries the raw count, such as "Hot markets, 1234", while the visible text
  // is formatted as "1,234", or as a dash for 0.
  expect(screen.getByRole('button', { name: `Hot markets, ${count}` })).toHaveTextContent(text);
});

import type { Page } from '@playwright/test';
import { findEvent } from '../sandbox/world/markets/world.ts';
import { positionsOf } from '../sandbox/world/venue/venueAccount.ts';
import { expect, openApp, takePictures, test } from './app.ts';
import { slide } from './slide.ts';

const SEARCH = '/api/predictions/search';
const TURNOUT = 'will-turnout-in-the-norlund-election-exceed-70';
const TURNOUT_TITLE = 'Will turnout in the Norlund election exceed 70%?';

const part = (page: Page, id: string) => page.getByTestId(`prediction.search.${id}`);
const field = (page: Page) => part(page, 'field');
const rows = (page: Page) => page.getByTestId(/^prediction\.search\.result\./);

test('a search is narrowed by scope and facet, with the counts that the backend tells', async ({
  page,
  runningSandbox,
  openSignedIn,
}) => {
  const ask = async (body: object) =>
    (await fetch(runningSandbox.origin + SEARCH, { method: 'POST', body: JSON.stringify(body) })).json();
  await openSignedIn('/prediction');
  await page.getByTestId('prediction.header.search').filter({ visible: true }).click();
  await expect(field(page)).toBeFocused();
  await part(page, 'scope.all').click();
  await expect(part(page, 'popular.nba')).toBeVisible();
  await takePictures(page, 'landing');

  await field(page).fill('bitcoin');
  const everything = await ask({ query: 'bitcoin' });
  const shown = everything.pagination.total - everything.facetCounts.platforms.find(isForeign).count;
  await expect(part(page, 'count')).toHaveText(`${shown} results`);
  await takePictures(page, 'results');

  await part(page, 'scope.up_or_down').click();
  const { facetCounts } = await ask({ query: 'bitcoin', scope: 'up_or_down' });
  await part(page, 'filters').click();
  const live = facetCounts.statuses.find(({ slug }: { slug: string }) => slug === 'live');
  await expect(part(page, 'facet.statuses.live')).toHaveText(`Live ${live.count}`);
  await part(page, 'facet.statuses.live').click();
  await expect(part(page, 'count')).toHaveText(`${live.count} results`);
  await takePictures(page, 'filters');
  await part(page, 'filters.clear').click();
  await expect(part(page, 'count')).not.toHaveText(`${live.count} results`);

  // What a result opens takes the place of the search.
  await part(page, 'scope.markets').click();
  await field(page).fill('norlund turnout');
  await rows(page).filter({ hasText: TURNOUT_TITLE }).click();
  await expect(page).toHaveURL(new RegExp(`/prediction/${TURNOUT}$`));
  await page.goBack();
  await expect(page).toHaveURL(/\/prediction$/);
  await expect(page.getByTestId('prediction.header.search').filter({ visible: true })).toBeVisible();
});

const isForeign = ({ slug }: { slug: string }) => slug === 'hyperliquid';

test('"No" is bought from the search, which remembers the row', async ({ page, sandbox, openSignedIn }) => {
  const { id } = await openSignedIn('/prediction/category/politics');
  await openApp(page, '/markets?openSearch=1');
  await expect(page).toHaveURL(/\/prediction\/search$/);
  await field(page).fill('norlund turnout');
  await page.getByRole('button', { name: /^Open No/ }).click();
  await expect(page.getByTestId('input-action.primary')).toHaveText('No');
  await page.keyboard.type('10');
  const submit = page.getByTestId('input-action.submit');
  await expect(submit).toContainText(/shares at/);
  await expect(submit).toBeEnabled();
  await takePictures(page, 'buy');
  await slide(page, submit);
  await expect(page.getByTestId('prediction.buy')).toHaveCount(0);
  const market = findEvent(sandbox, TURNOUT)?.markets[0];
  await expect
    .poll(() => positionsOf(sandbox, id).map(({ tokenId }) => tokenId))
    .toEqual([market?.tokenIds[1]]);

  await openApp(page, '/prediction/search?scope=my_positions');
  await expect(field(page)).toHaveAttribute('placeholder', 'Search my picks');
  await expect(page.getByText('Continue')).toBeVisible();
  await takePictures(page, 'recents');
  await part(page, 'start.my picks').click();
  await expect(rows(page)).toContainText([`${TURNOUT_TITLE}You hold this`]);
  await field(page).fill('');
  await page.getByTestId(/^prediction\.search\.recent\./).click();
  await expect(page).toHaveURL(new RegExp(`/prediction/${TURNOUT}$`));
});

test('slow, odd and disturbed searches', async ({
  page,
  sandbox,
  openSignedIn,
  runningSandbox,
  quietConsole,
}) => {
  quietConsole.allow(/Failed to load resource/);
  const disturb = (mishap: string) =>
    fetch(`${runningSandbox.origin}/sandbox/search`, { method: 'POST', body: JSON.stringify({ mishap }) });
  await openSignedIn('/prediction/search');
  sandbox.faults.add({ kind: 'late', path: SEARCH, delayMs: 20_000 });
  await field(page).fill('election');
  await expect(part(page, 'loading')).toBeVisible();
  await takePictures(page, 'loading');
  // Given up, it can't come in later.
  const givenUp = page.waitForEvent('requestfailed', (request) => request.url().endsWith(SEARCH));
  await field(page).fill('border treaty');
  await expect(rows(page)).toContainText([/border treaty/i]);
  await givenUp;

  await field(page).fill('   ');
  await expect(part(page, 'landing')).toBeVisible();
  await field(page).fill('50% / "a" \\ ../..');
  await expect(part(page, 'empty')).toBeVisible();
  await takePictures(page, 'empty');

  await disturb('partial');
  await field(page).fill('election');
  await expect(part(page, 'partial')).toBeVisible();
  await takePictures(page, 'partial');
  await disturb('unavailable');
  await field(page).fill('mayor');
  await expect(part(page, 'unavailable')).toBeVisible();
  await takePictures(page, 'unavailable');
  await disturb('hyperliquid-first');
  await part(page, 'unavailable').getByRole('button').click();
  await expect(rows(page)).toContainText([/mayor of Port Halden/]);

  sandbox.faults.add({ kind: 'unreachable', path: SEARCH });
  await field(page).fill('norlund');
  await expect(part(page, 'error')).toBeVisible();
  await takePictures(page, 'failed');
  await part(page, 'error').getByRole('button').click();
  await expect(rows(page).first()).toBeVisible();
});

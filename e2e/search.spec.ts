import type { Page } from '@playwright/test';
import { findEvent } from '../sandbox/world/markets/world.ts';
import { positionsOf } from '../sandbox/world/venue/venueAccount.ts';
import { expect, openApp, takePictures, test } from './app.ts';
import { slideToConfirm } from './slide.ts';

const TURNOUT = 'Will turnout in the Norlund election exceed 70%?';
const field = (page: Page) => page.getByTestId('prediction.search.field');
const rows = (page: Page) => page.getByTestId(/^prediction\.search\.result\./);

test('a look at the search', async ({ page, openSignedIn }) => {
  await openSignedIn('/prediction/search');
  await takePictures(page, 'landing');
  await field(page).fill('election');
  await expect(rows(page).first()).toBeVisible();
  await takePictures(page, 'results');
  await page.getByTestId('prediction.search.filters').click();
  await takePictures(page, 'filters');
  await page.getByTestId('prediction.search.filters').click();
  await field(page).fill('live');
  await expect(rows(page).first()).toBeVisible();
  await takePictures(page, 'live');
  await field(page).fill('no such thing');
  await expect(page.getByTestId('prediction.search.empty')).toBeVisible();
  await takePictures(page, 'empty');
});

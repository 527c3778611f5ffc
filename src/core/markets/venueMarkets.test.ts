import { setShareOfGaps } from '@sandbox/world/gaps.ts';
import { allEvents, moveToVersion2 } from '@sandbox/world/markets/world.ts';
import { startTestApp } from '@test/testApp';
import { findVenueMarkets } from './venueMarkets';

afterEach(() => setShareOfGaps(0.2));

test('the shares of a market of version 2 are known, also where only its own name for them is listed', async () => {
  const { sandbox } = await startTestApp();
  setShareOfGaps(1);
  const market = allEvents(sandbox).find(({ platform }) => platform === 'polymarket')?.markets[0];
  if (!market) throw new Error('There is no market');
  moveToVersion2(sandbox, market);
  const { conditionId, tokenIds } = market;
  const find = await findVenueMarkets([conditionId]);
  expect(find(conditionId)?.clobTokenIds).toEqual(tokenIds);
});

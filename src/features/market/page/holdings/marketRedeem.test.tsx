import { givePosition } from '@sandbox/testing/givePosition.ts';
import { setShareOfGaps } from '@sandbox/world/gaps.ts';
import { allEvents, settleMarket } from '@sandbox/world/markets/world.ts';
import { venueCashOf } from '@sandbox/world/venue/venueAccount.ts';
import { linkAccounts } from '@test/linkedAccounts';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { useLinkedPredictionAccountStore } from '@/core/trading/linked/linkedAccountStore';
import { PredictionDetailScreen } from '../PredictionDetailScreen';

const SLOW = { timeout: 20_000 };

// A position tells by its value that it was won.
setShareOfGaps(0);

test('one press collects what the button says, from every market of the event that was won', async () => {
  const { sandbox, person } = await startTestApp();
  const event = allEvents(sandbox).find(({ title }) => title.startsWith('Annual inflation'));
  const [first, second, third] = event?.markets ?? [];
  if (!event || !first || !second || !third) throw new Error('Missing');
  givePosition(sandbox, person.id, { market: first, shares: 20 });
  givePosition(sandbox, person.id, { market: second, shares: 10 });
  givePosition(sandbox, person.id, { market: third, outcome: 1, shares: 5 });
  for (const market of [first, second, third]) settleMarket(sandbox, market, 0);
  await renderApp(<PredictionDetailScreen />, {
    path: `/prediction/${event.slug}`,
    route: 'prediction/[slug]',
  });
  const button = await screen.findByTestId('prediction.detail.collect', undefined, SLOW);
  expect(button).toHaveTextContent('Collect $30.00');
  const before = venueCashOf(sandbox, person.id).total;
  fireEvent.click(button);
  await waitFor(() => expect(venueCashOf(sandbox, person.id).total - before).toBe(30_000_000n), SLOW);
  // What was lost can then be cleared away.
  await waitFor(() => expect(button).toHaveTextContent(/^Clear$/), SLOW);
}, 60_000);

test('a win in a linked account says where it is collected', async () => {
  const app = await startTestApp();
  const { sandbox } = app;
  const event = allEvents(sandbox).find(({ title }) => title.startsWith('Annual inflation'));
  const [market] = event?.markets ?? [];
  if (!event || !market) throw new Error('Missing');
  const [linked] = await linkAccounts(app);
  givePosition(sandbox, linked.holder, { market, shares: 8 });
  settleMarket(sandbox, market, 0);
  useLinkedPredictionAccountStore.getState().selectPortfolio(linked.accountId);
  await renderApp(<PredictionDetailScreen />, {
    path: `/prediction/${event.slug}`,
    route: 'prediction/[slug]',
  });
  const card = await screen.findByTestId('prediction.position', undefined, SLOW);
  expect(card).toHaveTextContent(/Won \$8\.00.*collects its winnings on Polymarket’s own site/);
  expect(screen.queryByTestId('prediction.detail.collect')).toBeNull();
}, 60_000);

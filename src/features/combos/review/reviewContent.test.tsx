import { comboEligibility } from '@sandbox/world/markets/unified.ts';
import { allEvents } from '@sandbox/world/markets/world.ts';
import { steerMoney } from '@sandbox/world/money/steering.ts';
import { removeComboLeg } from '@sandbox/world/venue/comboLegs.ts';
import { balanceOfCombo, combosOf } from '@sandbox/world/venue/heldCombos.ts';
import { type } from '@test/inputAction';
import { renderApp } from '@test/renderApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { router } from 'expo-router';
import { useAuth } from '@/core/auth/AuthProvider';
import { useComboBuilderStore } from '../draft/comboDraftStore';
import type { ComboPickInput } from '../draft/comboPick';
import { useComboDraftLifecycle } from '../draft/useComboDraftLifecycle';
import { comboPicks, settlePrices, whileSigning } from '../execution/combo.fixture';
import { ComboReviewContent, type ComboReviewContentProps } from './ComboReviewContent';

afterEach(() => jest.restoreAllMocks());

const draft = () => useComboBuilderStore.getState();
const part = (id: string) => screen.getByTestId(`combo.${id}`);
const legs = () => screen.queryAllByTestId('prediction.comboTicket.leg');

function Review(props: ComboReviewContentProps) {
  const { user, isAuthenticated } = useAuth();
  const polymarketWallet = user?.polymarketProxyAddress;
  useComboDraftLifecycle({ accountId: user?.id, polymarketWallet, isAuthenticated });
  return <ComboReviewContent {...props} />;
}

async function openReview(choose: (picks: ComboPickInput[]) => ComboPickInput[] = (picks) => picks) {
  const onReplacePick = jest.fn();
  const onContinueBrowsing = jest.fn();
  const onClose = jest.fn();
  const { sandbox, person } = await renderApp(
    <Review onClose={onClose} onContinueBrowsing={onContinueBrowsing} onReplacePick={onReplacePick} />,
  );
  await waitFor(() => expect(draft().scope).not.toBeNull());
  const picks = choose(comboPicks(sandbox, 3));
  act(() => void draft().actions.addPicks(picks));
  return { sandbox, person, picks, onClose, onReplacePick, onContinueBrowsing };
}

test('one pick has no odds yet, and leads on to the next', async () => {
  const { onContinueBrowsing } = await openReview((picks) => picks.slice(0, 1));
  expect(screen.getByText('Odds unlock at 2 picks')).toBeInTheDocument();
  expect(part('pickCount')).toHaveTextContent('1 of 2');
  expect(screen.queryByTestId('combo.stake')).toBeNull();
  fireEvent.click(screen.getByTestId('prediction.comboTicket.placeholder'));
  expect(onContinueBrowsing).toHaveBeenCalledTimes(1);
  fireEvent.click(screen.getByTestId('prediction.comboTicket.remove'));
  expect(part('empty')).toHaveTextContent('No picks yet');
});

test('the stake is typed, and what is wrong with it is said', async () => {
  await openReview();
  expect(part('stake.amount')).toHaveTextContent('$0');
  expect(screen.queryByTestId('combo.stake.problem')).toBeNull();
  fireEvent.click(part('stake'));
  type('0.99');
  expect(part('stake.amount')).toHaveTextContent('$0.99|');
  expect(part('stake.problem')).toHaveTextContent('Minimum Combo stake is $1.');
  expect(part('submit')).toHaveAttribute('aria-disabled', 'true');
  fireEvent.click(part('preset.10'));
  expect(screen.queryByTestId('combo.stake.problem')).toBeNull();
  await waitFor(() => expect(part('submit')).not.toHaveAttribute('aria-disabled', 'true'));
});

test('a stake that only the cash on Hyperliquid could pay says where that is, and leads there', async () => {
  await openReview();
  const push = jest.spyOn(router, 'push').mockReturnValue();
  fireEvent.click(part('stake'));
  type('80');
  const known = 'You have $75.00 · $40.00 more on Hyperliquid';
  await waitFor(() => expect(part('stake.problem')).toHaveTextContent(known));
  expect(part('submit')).toHaveTextContent('Add funds');
  await waitFor(() => expect(part('submit')).not.toHaveAttribute('aria-disabled', 'true'));
  fireEvent.click(part('submit'));
  expect(push.mock.calls).toEqual([
    [{ pathname: '/funding/deposit', params: { destination: 'polymarket' } }],
  ]);
});

test('a pick that has left combos says so, and can be replaced', async () => {
  const { sandbox, picks, onReplacePick } = await openReview((all) => all.slice(0, 2));
  const [first] = picks;
  removeComboLeg(sandbox, first?.conditionId ?? '');
  // A change of the picks has them checked.
  act(() => void draft().actions.addPicks(comboPicks(sandbox, 3).slice(2)));
  await waitFor(() => expect(legs()[0]).toHaveTextContent('This market has left Combos. Remove the pick.'));
  expect(part('submit')).toHaveAttribute('aria-disabled', 'true');
  fireEvent.click(screen.getAllByTestId('prediction.comboTicket.replace')[0] as HTMLElement);
  expect(onReplacePick.mock.calls).toMatchObject([[{ conditionId: first?.conditionId }]]);
});

test('picks that clash say why', async () => {
  const { sandbox } = await openReview(() => []);
  const rivals = allEvents(sandbox)
    .map(({ markets }) =>
      markets.flatMap((market) => {
        const combo = comboEligibility(sandbox, market);
        return combo.state === 'eligible' ? { market, positionId: combo.comboPositionIds[0] } : [];
      }),
    )
    .find(({ length }) => length > 1);
  const [template] = comboPicks(sandbox, 1);
  if (!rivals || !template) throw new Error('Nothing clashes');
  const clashing = rivals.slice(0, 2).map(({ market, positionId }) => ({
    ...template,
    conditionId: market.conditionId,
    normalOrderTokenId: market.tokenIds[0],
    comboPositionId: positionId,
  }));
  act(() => void draft().actions.addPicks(clashing));
  await waitFor(() =>
    expect(part('notice')).toHaveTextContent(/Two picks of the same .+ cannot be combined\.$/),
  );
  expect(part('status')).toHaveTextContent('Change your picks to go on.');
  fireEvent.click(part('preset.10'));
  expect(part('submit')).toHaveAttribute('aria-disabled', 'true');
});

test('the second tap of a double tap does not sign a quote that has only just appeared', async () => {
  await openReview();
  const sign = whileSigning(() => undefined);
  fireEvent.click(part('preset.10'));
  await waitFor(() => expect(part('submit')).not.toHaveAttribute('aria-disabled', 'true'));
  fireEvent.click(part('submit'));
  await waitFor(() => expect(part('submit')).toHaveTextContent('Sign quote'), { timeout: 10_000 });
  fireEvent.click(part('submit'));
  expect(part('submit')).toHaveTextContent('Sign quote');
  await waitFor(() => expect(part('submit')).not.toHaveAttribute('aria-disabled', 'true'));
  expect(sign).not.toHaveBeenCalled();
  fireEvent.click(part('submit'));
  await waitFor(() => expect(sign).toHaveBeenCalledTimes(1));
});

test('a quote that has run out says what the next press does, and one at another price why it asks again', async () => {
  const { sandbox, person, picks, onClose } = await openReview();
  settlePrices(sandbox, picks, 0.5);
  steerMoney(sandbox, { stageMs: 0, quoteMs: 4000 });
  fireEvent.click(part('preset.10'));
  await waitFor(() => expect(part('submit')).not.toHaveAttribute('aria-disabled', 'true'));
  fireEvent.click(part('submit'));
  await waitFor(() => expect(part('status')).toHaveTextContent(/^Quote expires/), { timeout: 10_000 });
  const lapsed = 'This quote has ended. You get the next one if it pays at least this much.';
  await waitFor(() => expect(part('status')).toHaveTextContent(lapsed), { timeout: 10_000 });
  settlePrices(sandbox, picks, 0.51);
  steerMoney(sandbox, { quoteMs: 60_000 });
  fireEvent.click(part('submit'));
  const moved = 'The price has moved. Look at the new quote before you sign it.';
  await waitFor(() => expect(part('error')).toHaveTextContent(moved), { timeout: 10_000 });
  expect(part('status')).toHaveTextContent(/^Quote expires/);

  await waitFor(() => expect(part('submit')).not.toHaveAttribute('aria-disabled', 'true'));
  fireEvent.click(part('submit'));
  const bought = await screen.findByTestId('combo.bought', undefined, { timeout: 15_000 });
  const [combo] = combosOf(sandbox, person.id);
  const pays = `$${(Number(combo && balanceOfCombo(combo).shares) / 1e6).toFixed(2)}`;
  expect(bought).toHaveTextContent(`3-pick combo`);
  expect(bought).toHaveTextContent(`You paid $10.00. It pays ${pays} if every pick wins.`);
  const push = jest.spyOn(router, 'push').mockReturnValue();
  fireEvent.click(part('viewPositions'));
  expect(onClose).toHaveBeenCalledTimes(1);
  await waitFor(() => expect(push.mock.calls).toEqual([['/prediction/positions']]));
}, 60_000);

test('a pending quote shows exactly what is signed, and has to be given up before anything is changed', async () => {
  await openReview();
  fireEvent.click(part('preset.10'));
  await waitFor(() => expect(part('submit')).not.toHaveAttribute('aria-disabled', 'true'));
  fireEvent.click(part('submit'));
  await waitFor(() => expect(part('submit')).toHaveTextContent('Sign quote'), { timeout: 10_000 });
  expect(part('status')).toHaveTextContent(/^Quote expires in \d+s$/);
  expect(part('stake.amount')).toHaveTextContent('$10');
  expect(part('stake')).toHaveAttribute('aria-disabled', 'true');
  expect(part('toWin')).toHaveTextContent(/^\$[\d,]+\.\d\d$/);
  expect(screen.queryByTestId('combo.preset.10')).toBeNull();
  expect(screen.queryByTestId('prediction.comboTicket.remove')).toBeNull();
  expect(screen.queryByTestId('prediction.comboTicket.replace')).toBeNull();

  fireEvent.click(part('change'));
  await waitFor(() => expect(part('submit')).toHaveTextContent('Buy combo'));
  expect(part('stake.amount')).toHaveTextContent('$10');
  expect(part('stake')).not.toHaveAttribute('aria-disabled', 'true');
  expect(screen.queryByTestId('combo.change')).toBeNull();
});

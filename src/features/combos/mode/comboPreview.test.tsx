import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act, screen } from '@testing-library/react';
import { useLiveOddsStore } from '@/core/realtime/liveOdds/liveOddsStore';
import { createComboDraftPick } from '../draft/comboPick';
import { comboPicks } from '../execution/combo.fixture';
import { ComboPreview } from './ComboPreview';

test('earlier picks cost what they cost now, not what they did when they were picked', async () => {
  const { sandbox } = await startTestApp();
  const [first, second, third] = comboPicks(sandbox, 3).map((pick) => ({
    ...pick,
    display: { ...pick.display, indicativePrice: 0.5 },
  }));
  if (!first || !second || !third) throw new Error('Nothing can be combined');
  const picks = [first, second].map((pick) => createComboDraftPick(pick));
  await renderApp(<ComboPreview picks={picks} candidate={third} removePick={jest.fn()} onMore={jest.fn()} />);
  const tokenIds = picks.map(({ normalOrderTokenId }) => normalOrderTokenId);
  const offer = (bestAsk: number) =>
    act(() =>
      useLiveOddsStore
        .getState()
        .updatePrices(new Map(tokenIds.map((tokenId) => [tokenId, { tokenId, bestAsk }]))),
    );
  offer(0.25);
  expect(screen.getByTestId('combo.odds')).toHaveTextContent('32.0x');
  offer(0.4);
  expect(screen.getByTestId('combo.odds')).toHaveTextContent('12.5x');
});

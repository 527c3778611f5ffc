import { act, render, screen } from '@testing-library/react';
import { Profiler } from 'react';
import { priceStoreApi } from '@/core/assets/prices/priceStore';
import { TokenItem } from './TokenItem';
import { aToken } from './token.fixture';

test('a tick draws only its own row again, and a token without a price shows no dollars', () => {
  const drawn = jest.fn();
  render(
    ['A', 'B'].map((symbol) => (
      <Profiler key={symbol} id={symbol} onRender={(id) => drawn(id)}>
        <TokenItem token={aToken(symbol)} balance={2} testID={symbol} />
      </Profiler>
    )),
  );
  drawn.mockClear();
  const tick = { value: 3, priceChange24h: -1.5, updateUnixTime: 1, updateHumanTime: '' };
  act(() => priceStoreApi.getState().updatePrices({ 'base:token:0xa': tick }));
  expect(drawn.mock.calls).toEqual([['A']]);
  expect(screen.getByTestId('A')).toHaveTextContent('$6.00-1.50%');
  expect(screen.getByTestId('B')).not.toHaveTextContent('$');
});

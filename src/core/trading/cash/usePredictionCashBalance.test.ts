import { alterAnswers } from '@test/alterAnswers';
import { renderAppHook } from '@test/renderAppHook';
import { waitFor } from '@testing-library/react';
import { purchaseCashLabel } from './reviewMoney';
import { usePredictionCashBalance } from './usePredictionCashBalance';

test('cash with more digits than the app counts with can be spent all the same', async () => {
  const { result, rerender } = await renderAppHook((isOpen: boolean) => usePredictionCashBalance(isOpen), {
    initialProps: false,
  });
  alterAnswers(/predictions\/cash$/, (cash) => ({ ...cash, availableTotalUsd: '114.9999999999' }));
  rerender(true);
  await waitFor(() => expect(result.current.data).toBeDefined());
  const label = purchaseCashLabel(result.current.data?.availableTotalUsd, undefined, true);
  expect(label).toBe('$114.99 available');
});

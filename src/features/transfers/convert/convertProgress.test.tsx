import { renderApp } from '@test/renderApp';
import { screen } from '@testing-library/react';
import { ConvertProgress } from './ConvertProgress';
import { assetOf } from './convertibleAssets.fixture';

test.each([
  ['USDC', 'sent your USDC back'],
  // The bridge has swapped it by then.
  ['AERO', 'sent your money back, usually as USDC'],
])('%s that could not be delivered is named as it comes back', async (symbol, told) => {
  const execution = { status: 'refunded', execute: jest.fn(), resume: jest.fn(), reset: jest.fn() } as const;
  const asset = assetOf('base', symbol, 5n * 10n ** 18n);
  await renderApp(
    <ConvertProgress asset={asset} execution={execution} onStartAgain={jest.fn()} onClose={jest.fn()} />,
  );
  expect(await screen.findByTestId('convert.progress')).toHaveTextContent(told);
});

import { fireEvent, screen } from '@testing-library/react';
import { renderSettled } from '@/ui/controls/renderSettled';
import { setAppLanguage } from '@/ui/language';
import { DepositErrorDisplay } from './DepositErrorDisplay';
import { isGasError, resolveDepositError } from './depositErrors';

const ON_BNB_CHAIN =
  'Insufficient BNB for gas fees on BNB Chain. You need BNB in your wallet to cover transaction fees.';
const ON_ARBITRUM =
  'Insufficient ETH for gas fees on Arbitrum. You need ETH in your wallet to cover transaction fees.';
const ANYWHERE = 'Insufficient native token for gas fees on the source chain.';

test.each([
  ['Transfer: INSUFFICIENT LAMPORTS 5, need 10', 'bsc', ON_BNB_CHAIN],
  ['insufficient funds for gas * price + value: address 0x1 have 0 want 5', 'arbitrum', ON_ARBITRUM],
  ['out of gas', 'tron', ANYWHERE],
  ['execution reverted: ERC20: transfer amount exceeds balance', 'base', 'Your balance is too low for this.'],
  ['out of gas', undefined, ANYWHERE],
  ['Insufficient balance for transfer.', 'hyperliquid', 'Your balance is too low for this.'],
  ['Insufficient Hyperliquid USDC balance', 'bsc', 'Insufficient Hyperliquid USDC balance'],
])('%p from %p reads %p', (error, chain, text) => {
  expect(resolveDepositError(error, chain)).toBe(text);
});

test('only an error about gas explains gas, and what can be done about it is a button', async () => {
  const onAction = jest.fn();
  await renderSettled(
    <>
      <DepositErrorDisplay error="No route" actionLabel="Nothing to do" />
      <DepositErrorDisplay error={ON_BNB_CHAIN} actionLabel="Buy BNB" onAction={onAction} />
    </>,
  );
  expect(screen.getAllByText(/^Gas fees are paid/)).toHaveLength(1);
  fireEvent.click(screen.getByRole('button'));
  expect(onAction).toHaveBeenCalledTimes(1);
});

test('an error about gas is one in every language', async () => {
  await setAppLanguage('es');
  const error = resolveDepositError('out of gas', 'base');
  expect([error, isGasError(error)]).toEqual([expect.stringContaining('ETH'), true]);
  expect(error).not.toMatch(/insufficient/i);
  await setAppLanguage('en');
});

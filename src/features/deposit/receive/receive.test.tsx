import { renderApp } from '@test/renderApp';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { setStringAsync } from 'expo-clipboard';
import { DepositFlowScreen } from '../flow/DepositFlowScreen';
import { drawQRCode } from './qrDrawing';
import { ReceiveCryptoSheet } from './ReceiveCryptoSheet';
import { walletDetectionService } from './WalletDetectionService';

jest.mock('expo-clipboard', () => ({ setStringAsync: jest.fn(async () => true) }));

const chains = () =>
  screen.queryAllByTestId(/^receive\.chain\./).map((one) => [one.textContent, one.ariaPressed === 'true']);
const notice = () => screen.getByTestId('receive.notice').textContent;

async function copiedAddress() {
  jest.mocked(setStringAsync).mockClear();
  fireEvent.click(screen.getByTestId('receive.copy'));
  await waitFor(() => expect(setStringAsync).toHaveBeenCalledTimes(1));
  return jest.mocked(setStringAsync).mock.calls[0]?.[0];
}

test('code, address, wallets and warning follow the chosen chain', async () => {
  const [phantom, rabby] = ['phantom', 'rabby'].map((id) => walletDetectionService.getWalletById(id));
  if (!phantom || !rabby) throw new Error('The wallets are gone');
  jest.spyOn(walletDetectionService, 'getInstalledWallets').mockResolvedValue([phantom, rabby]);
  const openWallet = jest.spyOn(walletDetectionService, 'openWallet');
  const { person } = await renderApp(<ReceiveCryptoSheet showChainSelection />);
  const code = () => screen.getByTestId('receive.qr').querySelector('path')?.getAttribute('d');

  expect(chains()).toEqual([
    ['Solana', true],
    ['BNB Chain', false],
    ['Base', false],
    ['Robinhood', false],
  ]);
  expect(notice()).toContain('Send supported crypto only on Solana.');
  expect(await copiedAddress()).toBe(person.solana);
  expect(await screen.findByText('Solana address copied to clipboard!')).toBeVisible();
  expect(screen.queryByTestId('receive.wallets.rabby')).toBeNull();
  const solanaCode = code();

  fireEvent.click(screen.getByTestId('receive.chain.bsc'));
  expect(notice()).toContain('only on BNB Smart Chain.');
  expect(await copiedAddress()).toBe(person.evm);
  expect(code()).not.toBe(solanaCode);
  fireEvent.click(screen.getByTestId('receive.wallets.rabby'));
  expect(openWallet).toHaveBeenCalledWith(rabby, { chain: 'bsc', address: person.evm });
});

test('opened for one token on one chain', async () => {
  const { person, rerender } = await renderApp(
    <ReceiveCryptoSheet chain={137} tokenSymbol="USDC" tokenName="USD Coin" />,
  );
  expect(chains()).toEqual([]);
  expect(notice()).toContain('Send USDC only on Polygon.');
  expect(await copiedAddress()).toBe(person.evm);

  rerender(<ReceiveCryptoSheet key="other" chain="dogecoin" />);
  expect(notice()).toContain('This chain is not supported');
  expect(screen.queryByTestId('receive.copy')).toBeNull();
  expect(screen.queryByTestId('receive.qr')).toBeNull();
});

test('adding money to the wallet starts with its addresses', async () => {
  await renderApp(<DepositFlowScreen />, { path: '/funding/deposit?destination=crypto' });
  fireEvent.click(await screen.findByTestId('funding.crypto.receive'));
  expect(await screen.findByTestId('receive.chain.base')).toHaveTextContent('Base');
});

test.each(['9WzDXwBbmkg8ZTbNMqUxvQRAyrZzDsGYdLVL9zYtAWWM', '0x8ba1f109551bD432803012645Ac136ddd64DBA72'])(
  'the logo hides no more of the code of %s than any scanner can restore',
  (address) => {
    const countDots = (freeRadius: number) => drawQRCode(address, 220, freeRadius).dots.split('M').length;
    expect(countDots(32) / countDots(0)).toBeGreaterThan(0.85);
  },
);

import { TrueSheetProvider } from '@lodev09/react-native-true-sheet';
import { allowConsole } from '@test/console';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { renderSettled } from '@/ui/controls/renderSettled';
import type { DepositNetwork, DepositOption } from '../data/depositOptions';
import { DepositNetworkPickerSheet } from './DepositNetworkPickerSheet';
import { DepositTokenPickerSheet } from './DepositTokenPickerSheet';

const network = (key: string, fields: Partial<DepositNetwork> = {}): DepositNetwork => ({
  key,
  name: key,
  chainId: '1',
  provider: 'relay-deposit-address',
  addressFamily: 'evm',
  decimals: 6,
  requiresAmount: false,
  ...fields,
});
const usdc: DepositOption = {
  id: 'usdc',
  destination: 'polymarket',
  kind: 'cash',
  symbol: 'USDC',
  name: 'USD Coin',
  networks: [network('one', { requiresAmount: true }), network('two'), network('one')],
};
const onClose = jest.fn();
const choose = jest.fn();
beforeEach(jest.clearAllMocks);

const networks = (open: boolean) => (
  <TrueSheetProvider>
    <DepositNetworkPickerSheet
      open={open}
      option={usdc}
      selectedNetwork={usdc.networks[1]}
      onSelectNetwork={choose}
      onClose={onClose}
    />
  </TrueSheetProvider>
);
const frame = () => act(() => new Promise((resolve) => requestAnimationFrame(() => resolve())));

test('offers each network once and leaves closing to the caller', async () => {
  const { rerender } = await renderSettled(networks(true));
  const [first] = await screen.findAllByRole('button', {
    name: 'one, Exact amount · No published limit, Deposit Address',
  });
  const keys = new Set(screen.getAllByTestId(/^funding\.network\./).map(({ dataset }) => dataset.testid));
  expect(keys).toEqual(new Set(['funding.network.one', 'funding.network.two']));
  fireEvent.click(first as HTMLElement);
  expect(choose).toHaveBeenCalledWith(usdc.networks[0]);
  expect(onClose).not.toHaveBeenCalled();
  rerender(networks(false));
  await waitFor(() => expect(onClose).toHaveBeenCalledTimes(1));
});

test('a sheet that the person closes says so once', async () => {
  const { rerender } = await renderSettled(networks(true));
  await screen.findAllByTestId('funding.network-picker');
  await act(() => new Promise((resolve) => setTimeout(resolve, 600)));
  fireEvent.keyDown(document.activeElement ?? document.body, { key: 'Escape' });
  await waitFor(() => expect(onClose).toHaveBeenCalledTimes(1));
  rerender(networks(false));
  await frame();
  expect(onClose).toHaveBeenCalledTimes(1);
});

test('a sheet that is closed before its frame never comes up', async () => {
  allowConsole(/already dismissed|not presented/i);
  const { rerender } = await renderSettled(networks(false));
  rerender(networks(true));
  rerender(networks(false));
  await frame();
  expect(screen.queryByTestId('funding.network-picker')).toBeNull();
});

test('names a token with its networks, under its group', async () => {
  await renderSettled(
    <TrueSheetProvider>
      <DepositTokenPickerSheet
        open
        accountLabel="Cash"
        groupedOptions={{ cash: [usdc], position: [] }}
        onSelectOption={choose}
        onClose={onClose}
      />
    </TrueSheetProvider>,
  );
  expect(await screen.findAllByRole('button', { name: 'USDC, USD Coin · 3 networks' })).not.toHaveLength(0);
  expect(screen.queryByText('Transfer an existing position (advanced)')).toBeNull();
});

import type { TrueSheetProps } from '@lodev09/react-native-true-sheet';
import { act, fireEvent, screen } from '@testing-library/react';
import { type Ref, useImperativeHandle } from 'react';
import { renderSettled } from '@/ui/controls/renderSettled';
import type { DepositNetwork, DepositOption } from '../data/depositOptions';
import { DepositNetworkPickerSheet } from './DepositNetworkPickerSheet';
import { DepositTokenPickerSheet } from './DepositTokenPickerSheet';

const native = { present: jest.fn(async () => undefined), dismiss: jest.fn(async () => undefined) };
let swipeAway: () => void;
/** The real one tells of its end by animations, which this test's browser does not have. */
function useNativeSheet({ ref, children, onDidDismiss }: TrueSheetProps & { ref?: Ref<object> }) {
  useImperativeHandle(ref, () => native);
  swipeAway = onDidDismiss as () => void;
  return children;
}
const mockSheet = useNativeSheet;
jest.mock('@lodev09/react-native-true-sheet', () => ({ TrueSheet: (props: object) => mockSheet(props) }));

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
const choose = jest.fn();
const onClose = jest.fn();
beforeEach(() => jest.clearAllMocks());

const networks = (open: boolean) => (
  <DepositNetworkPickerSheet
    open={open}
    option={usdc}
    selectedNetwork={usdc.networks[1]}
    onSelectNetwork={choose}
    onClose={onClose}
  />
);
const nextFrame = () => act(() => new Promise<void>((resolve) => requestAnimationFrame(() => resolve())));

test('offers each network once and each token with its networks, and leaves closing to the caller', async () => {
  await renderSettled(
    <>
      {networks(true)}
      <DepositTokenPickerSheet
        open
        accountLabel="Cash"
        groupedOptions={{ cash: [usdc], position: [] }}
        selectedOption={usdc}
        onSelectOption={choose}
        onClose={onClose}
      />
    </>,
  );
  const names = screen.getAllByRole('button').map((button) => button.getAttribute('aria-label'));
  expect(names).toEqual([
    'one, Exact amount · No published limit, Deposit Address',
    'two, No published limit, Deposit Address',
    'USDC, USD Coin · 3 networks',
  ]);
  expect(screen.queryByText('Transfer an existing position (advanced)')).toBeNull();
  fireEvent.click(screen.getByTestId('funding.network.one'));
  expect(choose).toHaveBeenCalledWith(usdc.networks[0]);
  expect(onClose).not.toHaveBeenCalled();
});

test('comes up with the next frame, and a sheet that was swiped away is not dismissed again', async () => {
  const { rerender } = await renderSettled(networks(true));
  await nextFrame();
  expect(native.present).toHaveBeenCalledTimes(1);
  act(() => swipeAway());
  expect(onClose).toHaveBeenCalledTimes(1);
  rerender(networks(false));
  expect(native.dismiss).not.toHaveBeenCalled();
});

test('never comes up when it is closed before that frame', async () => {
  // Under test, frames are timeouts.
  jest.spyOn(globalThis, 'cancelAnimationFrame').mockImplementation(clearTimeout);
  const { rerender } = await renderSettled(networks(false));
  rerender(networks(true));
  rerender(networks(false));
  await nextFrame();
  expect(native.present).not.toHaveBeenCalled();
  expect(native.dismiss).toHaveBeenCalledTimes(1);
});

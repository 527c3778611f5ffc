import { fireEvent, screen } from '@testing-library/react';
import { create } from 'qrcode';
import { renderSettled } from '@/ui/controls/renderSettled';
import type { DepositNetwork, DepositOption } from '../data/depositOptions';
import { AssetRow } from './AssetListView';
import { DestinationRow } from './DestinationRow';
import { ExistingBalanceShortcuts } from './ExistingBalanceShortcuts';
import { buildQRCodePath, createQRCodePathData } from './qrCodePath';

const ignore = () => undefined;

test('a QR code is one path of dark runs, and its modules are those of the encoder', () => {
  expect(buildQRCodePath([true, true, false, true], 2)).toBe('M0 0h2v1H0zM1 1h1v1H1z');
  expect(buildQRCodePath([0, 0, 0, 0], 2)).toBe('');

  const text = '0x52908400098527886E0F7030069857D2E4169EE7';
  const { size, data } = create(text, { errorCorrectionLevel: 'L' }).modules;
  const drawn = createQRCodePathData(text);
  const dark = new Uint8Array(size * size);
  for (const [, x, y, width] of drawn?.pathData.matchAll(/M(\d+) (\d+)h(\d+)v1H\1z/g) ?? []) {
    dark.fill(1, Number(y) * size + Number(x), Number(y) * size + Number(x) + Number(width));
  }
  expect(drawn).toMatchObject({ address: text, qrCodeSize: size });
  expect([...dark]).toEqual([...data]);
});

test('the last eight codes are kept, in the order in which they were made', () => {
  const first = createQRCodePathData('code 0');
  for (let code = 1; code < 8; code += 1) createQRCodePathData(`code ${code}`);
  expect(createQRCodePathData('code 0')).toBe(first);
  createQRCodePathData('code 8');
  expect(createQRCodePathData('code 0')).not.toBe(first);
});

test.each([
  ['a balance', { balanceUsd: 1234.5 }, 'Wallet. $1,234.50 available', '$1,234.50 available'],
  ['a part of one', { balanceUsd: 12, isWhole: false }, 'Wallet. $12.00+ available', '$12.00+ available'],
  ['a payment mark', { paymentMark: 'google_pay', recommended: true }, 'Wallet. Recommended', 'Recommended'],
  ['no money', { disabled: true, recommended: true }, 'Wallet. No funds', 'No funds available'],
  ['a reason', { disabled: true, disabledLabel: 'Unavailable' }, 'Wallet. Unavailable', 'Unavailable'],
] as const)('a way to add money with %s says so', async (_what, fields, spoken, written) => {
  const onPress = jest.fn();
  const row = { key: 'row', testID: 'row', label: 'Wallet', onPress, ...fields };
  await renderSettled(<ExistingBalanceShortcuts rows={[row]} />);
  const button = screen.getByRole('button', { name: spoken });
  expect(button).toHaveTextContent(written);
  fireEvent.click(button);
  expect(onPress).toHaveBeenCalledTimes('disabled' in fields ? 0 : 1);
});

const network = (name: string) => ({ key: name, name, chainId: '1' }) as DepositNetwork;

test.each([
  [['Base', 'Solana', 'Polygon'], 'USDC | +3 chains'],
  [['Base'], 'USDC | Base'],
  [[], 'USDC | Network'],
])('an asset over %j reads "%s"', async (names, text) => {
  const option = { id: 'usdc', symbol: 'USDC', networks: names.map(network) } as unknown as DepositOption;
  const onSelect = jest.fn();
  await renderSettled(<AssetRow option={option} onSelect={onSelect} />);
  fireEvent.click(screen.getByText(text));
  expect(onSelect).toHaveBeenCalledWith(option);
});

test('a balance that takes no deposits says why and cannot be chosen', async () => {
  const cash = { id: 'polymarket', label: 'Cash', subtitle: 'For predictions', balanceUsd: 7 } as const;
  const { rerender } = await renderSettled(<DestinationRow account={cash} onPress={ignore} />);
  expect(screen.getByTestId('funding.destination.predict')).toHaveTextContent('CashFor predictions$7.00');
  rerender(<DestinationRow account={{ ...cash, unavailableReason: 'region' }} onPress={ignore} />);
  expect(screen.getByRole('button')).toHaveTextContent('Not available where you are');
  expect(screen.getByRole('button')).toHaveAttribute('aria-disabled', 'true');
});

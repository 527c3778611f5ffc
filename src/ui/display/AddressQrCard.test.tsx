import { act, fireEvent, screen } from '@testing-library/react';
import { renderSettled } from '@/ui/controls/renderSettled';
import { AddressQrCard } from './AddressQrCard';

const address = '0x52908400098527886E0F7030069857D2E4169EE7';

it('shows the whole address and copies it unchanged', async () => {
  const writeText = jest.fn().mockResolvedValue(undefined);
  Object.defineProperty(navigator, 'clipboard', { configurable: true, value: { writeText } });
  await renderSettled(<AddressQrCard address={address} testID="receive" />);
  expect(screen.getByTestId('receive.address').textContent?.replace('\n', '')).toBe(address);
  await act(async () => {
    fireEvent.click(screen.getByRole('button', { name: 'Copy address' }));
  });
  expect(writeText).toHaveBeenCalledWith(address);
  expect(screen.getByRole('button', { name: 'Copied' })).toBeVisible();
});

it.each([
  ['disabled', { address, disabled: true }],
  ['without an address', { address: '' }],
])('takes no press %s', async (_state, props) => {
  await renderSettled(<AddressQrCard {...props} />);
  for (const button of screen.getAllByRole('button')) expect(button).toHaveAttribute('aria-disabled', 'true');
});

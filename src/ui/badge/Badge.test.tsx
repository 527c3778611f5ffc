import { fireEvent, screen } from '@testing-library/react';
import { renderSettled } from '@/ui/controls/renderSettled';
import { provideAssetMarks } from '@/ui/display/assetMarks';
import { Badge, type BadgeProps } from './Badge';

describe('Badge', () => {
  it.each<[string, BadgeProps]>([
    ['Live', { text: 'Live', children: 'ignored' }],
    ['New', { children: 'New' }],
    ['', { children: <Badge /> }],
    ['99+', { type: 'count', count: 150 }],
    ['99', { type: 'count', count: 99 }],
    ['9+', { type: 'count', count: 12, maxCount: 9 }],
    ['↓ 2.5%', { type: 'price-change', priceChange: { isUp: false, percentage: -2.46 } }],
    ['↑ 0.35', { type: 'price-change', priceChange: { isUp: true, percentage: 0, value: 0.35 } }],
    ['Moon', { type: 'chain', chainId: 'moon', text: 'Moon' }],
    ['Unproven', { type: 'verification', verified: false, text: 'Unproven' }],
    ['', { type: 'status', online: true, text: 'hidden' }],
    ['', { type: 'dot', text: 'hidden' }],
  ])('shows "%s"', async (shown, props) => {
    await renderSettled(<Badge {...props} testID="badge" />);
    expect(screen.getByTestId('badge').textContent).toBe(shown);
  });

  it('shows the logo of a known chain in place of its text', async () => {
    provideAssetMarks({ chainLogos: { base: 'https://logos.test/base' }, isTokenVerified: () => false });
    await renderSettled(<Badge type="chain" chainId="base" text="Base" testID="badge" />);
    expect(screen.getByTestId('badge').textContent).toBe('');
    expect(screen.getByTestId('badge').querySelector('img')).toHaveAttribute(
      'src',
      'https://logos.test/base',
    );
  });

  it('takes presses unless it is disabled', async () => {
    const onPress = jest.fn();
    const { rerender } = await renderSettled(<Badge text="Base" onPress={onPress} disabled />);
    fireEvent.click(screen.getByRole('button', { name: 'Base' }));
    expect(onPress).not.toHaveBeenCalled();
    rerender(<Badge text="Base" onPress={onPress} />);
    fireEvent.click(screen.getByRole('button', { name: 'Base' }));
    expect(onPress).toHaveBeenCalledTimes(1);
  });
});

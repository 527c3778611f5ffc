import { fireEvent, screen, within } from '@testing-library/react';
import { renderSettled } from '@/ui/controls/renderSettled';
import { MenuRow } from './MenuRow';
import { SettingsForm } from './SettingsForm';
import { ToggleCard } from './ToggleCard';

test('a form draws its rows, and what they say of their progress', async () => {
  const press = jest.fn();
  const change = jest.fn();
  await renderSettled(
    <SettingsForm
      scrollEnabled={false}
      sections={[
        { key: 'empty', title: 'Nothing yet', error: 'Could not load', items: [], testID: 'empty' },
        {
          key: 'full',
          items: [
            { key: 'a', kind: 'action', title: 'Language', valueLabel: 'English', onPress: press },
            {
              key: 'b',
              kind: 'action',
              title: 'Busy',
              loading: true,
              error: 'Failed before',
              onPress: press,
            },
            { key: 'c', title: 'Alerts', value: true, onValueChange: change },
            { key: 'd', title: 'Resting', value: false, disabled: true, onValueChange: change },
          ],
        },
      ]}
    />,
  );
  expect(screen.getByTestId('settings-form.fallback')).toBeVisible();
  expect(within(screen.getByTestId('empty')).getByRole('alert')).toHaveTextContent('Could not load');

  fireEvent.click(screen.getByRole('button', { name: 'Busy, Saving…' }));
  expect(press).not.toHaveBeenCalled();
  expect(screen.getByText('Saving…')).toBeVisible();
  expect(screen.getByText('Failed before')).toHaveAttribute('role', 'alert');
  fireEvent.click(screen.getByRole('button', { name: 'Language, English' }));
  expect(press).toHaveBeenCalledTimes(1);

  fireEvent.click(screen.getByRole('switch', { name: 'Alerts' }));
  fireEvent.click(screen.getByRole('switch', { name: 'Resting' }));
  expect(change.mock.calls).toEqual([[false]]);
});

test('what is disabled takes no press', async () => {
  const press = jest.fn();
  await renderSettled(
    <>
      <MenuRow label="Wallets" icon="wallet-outline" onPress={press} disabled />
      <ToggleCard title="Alerts" icon="bell" enabled={false} onToggle={press} disabled />
    </>,
  );
  fireEvent.click(screen.getByRole('button'));
  fireEvent.click(screen.getByRole('switch'));
  expect(press).not.toHaveBeenCalled();
});

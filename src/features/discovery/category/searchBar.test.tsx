import { fireEvent, render, waitFor, within } from '@testing-library/react';
import { getAnimationPreset, normalizeItems } from './animatedTextList';
import { SearchBar } from './SearchBar';
import { getCenteringShifts } from './searchBarRules';

function renderBar() {
  const calls: string[] = [];
  const { container } = render(
    <SearchBar
      placeholder="Search"
      onSearch={(text) => calls.push(`search ${text}`)}
      onClear={() => calls.push('clear')}
      testID="bar"
    />,
  );
  const bar = within(container);
  const field = bar.getByRole<HTMLInputElement>('searchbox');
  const type = (value: string) => fireEvent.change(field, { target: { value } });
  const clearControl = () => bar.queryByRole('button', { name: 'Clear search' });
  const press = (name: string) => fireEvent.click(bar.getByRole('button', { name }));
  return { calls, field, type, clearControl, press };
}

it('tells of every edit, and of clearing and cancelling only as such', async () => {
  const { calls, field, type, clearControl, press } = renderBar();
  type('a');
  expect(clearControl()).not.toBeNull();
  type('');
  expect(clearControl()).toBeNull();

  type('rain');
  press('Clear search');
  expect([field.value, calls.at(-1)]).toEqual(['rain', 'clear']);
  await waitFor(() => expect(field.value).toBe(''));
  expect(document.activeElement).toBe(field);

  type('snow');
  press('Cancel');
  expect(field.value).toBe('');
  expect(document.activeElement).not.toBe(field);
  expect(calls).toEqual(['search a', 'search ', 'search rain', 'clear', 'search snow', 'clear']);
});

it('keeps what is typed while the cleared text fades, and nothing of that', async () => {
  const { calls, field, type, press } = renderBar();
  const another = renderBar();
  type('rain');
  press('Clear search');
  type('rains');
  // The end of the fade must change nothing. What is cleared later fades later, however slow the machine is.
  another.type('snow');
  another.press('Clear search');
  await waitFor(() => expect(another.field.value).toBe(''));
  expect([field.value, calls.at(-1)]).toEqual(['s', 'search s']);
});

it('centres icon and text until the focus comes', () => {
  expect([-1, 0.5, 1.2].map((progress) => getCenteringShifts(progress, 300))).toEqual([
    { text: 90, icon: 95 },
    { text: 45, icon: 47.5 },
    { text: 0, icon: 0 },
  ]);
});

it('gives every text of a list an id, and every preset its duration', () => {
  const items = normalizeItems(['Sports', { text: 'Crypto' }, { text: 'AI', id: 'x' }]);
  expect(items.map(({ id }) => id)).toEqual(['item-0', 'item-1', 'x']);
  for (const preset of ['fade', 'zoom', 'custom'] as const) {
    const { entering, exiting } = getAnimationPreset(preset, 'up', 120);
    expect([entering.getDuration(), exiting.getDuration()]).toEqual([120, 120]);
  }
});

import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { getAnimationPreset, normalizeItems } from './animatedTextList';
import { SearchBar } from './SearchBar';
import { getCenteringShifts } from './searchBarRules';

function renderBar() {
  const calls: string[] = [];
  render(
    <SearchBar
      placeholder="Search"
      onSearch={(text) => calls.push(`search ${text}`)}
      onClear={() => calls.push('clear')}
      testID="bar"
    />,
  );
  const field = screen.getByRole<HTMLInputElement>('searchbox');
  const type = (value: string) => fireEvent.change(field, { target: { value } });
  return { calls, field, type };
}

const clearControl = () => screen.queryByRole('button', { name: 'Clear search' });
const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));

it('tells of every edit, and of clearing and cancelling only as such', async () => {
  const { calls, field, type } = renderBar();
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
  const { calls, field, type } = renderBar();
  type('rain');
  press('Clear search');
  type('rains');
  // Longer than the fade, whose end must change nothing.
  await new Promise((resolve) => setTimeout(resolve, 400));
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

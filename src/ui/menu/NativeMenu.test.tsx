import { MenuView as NativeMenuView } from '@react-native-menu/menu';
import { act, fireEvent, screen } from '@testing-library/react';
import { Platform } from 'react-native';
import { renderSettled } from '@/ui/controls/renderSettled';
import { MenuView } from './MenuView';
import type { MenuHandle } from './menuActions';
import { NativeMenu } from './NativeMenu';

jest.mock('@react-native-menu/menu', () => ({ MenuView: jest.fn(() => null) }));

/** The menu finds its place a moment after it opened. */
afterEach(() => act(() => new Promise((resolve) => setTimeout(resolve, 0))));
afterEach(() => jest.restoreAllMocks());

const trigger = () => screen.getByRole('button', { name: 'Period', hidden: true });

it('opens by tap, shows what may be chosen and reports the choice once', async () => {
  const onSelect = jest.fn();
  await renderSettled(
    <NativeMenu
      label="Period"
      onSelect={onSelect}
      actions={[
        { id: 'day', title: 'Day', state: 'on' },
        { title: 'Week' },
        { title: 'Year', attributes: { disabled: true } },
        { title: 'Secret', attributes: { hidden: true } },
        { title: 'Group', displayInline: true, subactions: [{ id: 'all', title: 'All time' }] },
      ]}
    />,
  );
  fireEvent.click(trigger());
  const items = screen.getAllByRole('menuitem').map((item) => item.textContent);
  expect(items).toEqual(['Day✓', 'Week', 'Year', 'All time']);
  fireEvent.click(screen.getByRole('menuitem', { name: 'Year' }));
  expect(onSelect).not.toHaveBeenCalled();
  fireEvent.click(screen.getByRole('menuitem', { name: 'Week' }));
  expect(onSelect.mock.calls).toEqual([['Week']]);
  expect(screen.queryByRole('menuitem')).toBeNull();
});

it('tells of each opening and closing once, also when opened from code or by keyboard', async () => {
  const calls: string[] = [];
  const handle: { current: MenuHandle | null } = { current: null };
  await renderSettled(
    <MenuView
      ref={handle}
      actions={[{ title: 'One' }]}
      onOpenMenu={() => calls.push('open')}
      onCloseMenu={() => calls.push('close')}
    >
      <button type="button" aria-label="Period" />
    </MenuView>,
  );
  act(() => handle.current?.show());
  act(() => handle.current?.show());
  fireEvent.keyDown(screen.getByRole('menu'), { key: 'Escape' });
  fireEvent.keyDown(trigger(), { key: 'Enter' });
  expect(screen.getByRole('menuitem', { name: 'One' })).toBeVisible();
  expect(calls).toEqual(['open', 'close', 'open']);
});

it('has every choice within reach on a phone, whose submenus open no further ones', async () => {
  const { MenuView: PhoneMenuView } = jest.requireActual<typeof import('./MenuView')>('./MenuView.tsx');
  const size = (title: string) => ({ title, subactions: [{ title: `${title} 1` }, { title: `${title} 2` }] });
  await renderSettled(
    <PhoneMenuView actions={[{ title: 'More', subactions: [{ title: 'Copy' }, size('Share')] }]}>
      <i />
    </PhoneMenuView>,
  );
  const [more] = jest.mocked(NativeMenuView).mock.lastCall?.[0].actions ?? [];
  expect(more?.subactions?.map(({ title, subactions }) => [title, subactions])).toEqual([
    ['Copy', undefined],
    ['Share 1', undefined],
    ['Share 2', undefined],
  ]);
});

it.each([
  ['ios', true],
  ['android', false],
] as const)('marks what can’t be undone: on %s, the phone’s own mark is %s', async (system, hasOwnMark) => {
  jest.replaceProperty(Platform, 'OS', system);
  const { MenuView: PhoneMenuView } = jest.requireActual<typeof import('./MenuView')>('./MenuView.tsx');
  await renderSettled(
    <PhoneMenuView actions={[{ title: 'Leave', attributes: { destructive: true } }, { title: 'Stay' }]}>
      <i />
    </PhoneMenuView>,
  );
  const [leave, stay] = jest.mocked(NativeMenuView).mock.lastCall?.[0].actions ?? [];
  expect(leave).toMatchObject({
    titleColor: expect.any(String),
    attributes: { destructive: hasOwnMark },
  });
  expect(stay?.titleColor).toBeUndefined();
  expect(stay?.attributes?.destructive).toBeFalsy();
});

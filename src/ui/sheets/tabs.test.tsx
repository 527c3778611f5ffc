import { fireEvent, screen } from '@testing-library/react';
import { renderSettled } from '@/ui/controls/renderSettled';
import { HeaderIconActions } from './HeaderIconActions';
import { closeness, placeIndicator } from './PagerTabs';
import { SectionTabs } from './SectionTabs';
import { SheetHeader } from './SheetHeader';
import { readTabSwipe } from './tabSwipe';

const cells = [
  { x: 0, width: 80 },
  { x: 90, width: 120 },
  { x: 220, width: 60 },
];

it.each([
  [0.5, { x: 45, width: 100 }],
  [1, { x: 90, width: 120 }],
  [2.4, { x: 220, width: 60 }],
  [-0.2, undefined],
  [3, undefined],
])('puts the indicator of page %p at %j', (position, place) => {
  expect(placeIndicator(position, cells)).toEqual(place);
});

it('tints a label by the nearness of its page', () => {
  expect([1, 1.5, 2, 3, 4].map((position) => closeness(position, 2))).toEqual([0, 0.5, 1, 0, 0]);
});

it.each([
  ['a slow drag to the left', { translationX: -90, velocityX: 0 }, 1],
  ['a short fling to the right', { translationX: 5, velocityX: 900 }, -1],
  ['a slow drag that is too short', { translationX: -30, velocityX: -100 }, 0],
] as const)('reads %s, and the other way round from right to left', (_name, swipe, direction) => {
  expect(readTabSwipe(swipe, 390, false)).toBe(direction);
  expect(readTabSwipe(swipe, 390, true) + direction).toBe(0);
});

describe.each(['underline', 'pill'] as const)('SectionTabs as %s', (variant) => {
  const items = [
    { key: 'book', label: 'Book' },
    { key: 'trades', label: 'Trades', badge: 100, showDot: true },
    { key: 'takes', label: 'Takes', badge: 0, disabled: true, testID: 'own' },
  ];

  it('reports a newly chosen tab only', async () => {
    const onChange = jest.fn();
    await renderSettled(
      <SectionTabs items={items} activeKey="book" onChange={onChange} variant={variant} testID="tabs" />,
    );
    expect(screen.getByRole('tab', { name: 'Book' })).toHaveAttribute('aria-selected', 'true');
    expect(screen.getByText('99+')).toBeVisible();
    expect(screen.queryByText('0')).toBeNull();
    fireEvent.click(screen.getByTestId('tabs.book'));
    fireEvent.click(screen.getByTestId('own'));
    expect(onChange).not.toHaveBeenCalled();
    fireEvent.click(screen.getByTestId('tabs.trades'));
    expect(onChange.mock.calls).toEqual([['trades']]);
  });
});

it('closes a sheet where it can be closed', async () => {
  const onClose = jest.fn();
  await renderSettled(
    <>
      <SheetHeader title="Rules" />
      <SheetHeader title="Activity" onClose={onClose} testID="header" />
    </>,
  );
  fireEvent.click(screen.getByRole('button', { name: 'Close' }));
  expect(onClose).toHaveBeenCalledTimes(1);
  expect(screen.getByTestId('header.close')).toBeVisible();
});

it.each(['glass', 'plain'] as const)('a %s header action without a handler is disabled', async (variant) => {
  const onPress = jest.fn();
  await renderSettled(
    <HeaderIconActions
      variant={variant}
      actions={[
        { id: 'a', icon: 'search', accessibilityLabel: 'Search', disabled: false },
        { id: 'b', icon: 'mail', accessibilityLabel: 'Mail', badgeLabel: 12, onPress },
      ]}
    />,
  );
  expect(screen.getByRole('button', { name: 'Search' })).toHaveAttribute('aria-disabled', 'true');
  fireEvent.click(screen.getByRole('button', { name: 'Mail' }));
  expect(onPress).toHaveBeenCalledTimes(1);
  expect(screen.getByText('9+')).toBeVisible();
});

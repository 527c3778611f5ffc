import { act, screen } from '@testing-library/react';
import { AccessibilityInfo } from 'react-native';
import { renderSettled } from '@/ui/controls/renderSettled';
import { Text } from '@/ui/text/Text';
import { ContentSwap, type ContentSwapProps } from './ContentSwap';

const swap = (props: ContentSwapProps) => (
  <ContentSwap skeleton={<Text>waiting</Text>} skeletonTestID="skeleton" {...props}>
    <Text>content</Text>
  </ContentSwap>
);
const opacity = () => {
  const content = screen.getByText('content').parentElement;
  return content && Number(getComputedStyle(content).opacity);
};
const wait = (milliseconds: number) => act(() => new Promise((resolve) => setTimeout(resolve, milliseconds)));

it('draws only the skeleton while loading, then fades the content in', async () => {
  const { rerender } = await renderSettled(swap({ loading: true }));
  expect(screen.queryByText('content')).toBeNull();
  expect(screen.getByTestId('skeleton')).toBeVisible();
  rerender(swap({ loading: false }));
  expect(opacity()).toBeLessThan(1);
  await wait(400);
  expect(opacity()).toBe(1);
});

it('keeps content that is not ready unseen under the skeleton', async () => {
  const { rerender } = await renderSettled(swap({ ready: false }));
  expect(opacity()).toBe(0);
  expect(screen.getByTestId('skeleton')).toBeVisible();
  rerender(swap({ ready: true }));
  await wait(400);
  expect(opacity()).toBe(1);
});

it('shows ready content at once, and swaps at once when nothing should move', async () => {
  const asked = jest.spyOn(AccessibilityInfo, 'isReduceMotionEnabled').mockResolvedValue(true);
  const { rerender } = await renderSettled(swap({}));
  expect(opacity()).toBe(1);
  rerender(swap({ loading: true }));
  expect(screen.queryByText('content')).toBeNull();
  rerender(swap({}));
  await wait(32);
  expect(opacity()).toBe(1);
  expect(screen.queryByTestId('skeleton')).toBeNull();
  asked.mockRestore();
});

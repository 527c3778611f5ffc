import { act, screen } from '@testing-library/react';
import { type ReactElement, useState } from 'react';
import { createGestureController } from 'react-native-gesture-handler/jest-utils';
import { renderSettled } from '@/ui/controls/renderSettled';
import { AmountSlider } from './AmountSlider';

const wait = (milliseconds: number) => act(() => new Promise((resolve) => setTimeout(resolve, milliseconds)));

const onDone = jest.fn();
/** What the owner has heard, to be answered when the test says so. */
const answers: (() => void)[] = [];
beforeEach(() => {
  onDone.mockClear();
  answers.length = 0;
});

function Owner({ most = 100 }: { most?: number }) {
  const [percent, setPercent] = useState(0);
  return (
    <AmountSlider
      testID="share"
      percent={percent}
      onPercentChange={(next) => answers.push(() => setPercent(Math.min(next, most)))}
      onDragComplete={onDone}
    />
  );
}

/** A finger on the track of 200 points. */
async function touchTrack(owner: ReactElement) {
  await renderSettled(owner);
  const track = screen.getByTestId('share') as unknown as { __reactLayoutHandler: (event: object) => void };
  act(() => track.__reactLayoutHandler({ nativeEvent: { layout: { width: 200 } } }));
  const finger = createGestureController('share.gesture');
  finger.begin({ x: 0 });
  return finger;
}

it('ends a drag where the finger left it, however late its owner answers', async () => {
  const finger = await touchTrack(<Owner />);
  finger.activate({ x: 120 });
  finger.update({ x: 200 });
  await wait(0);
  act(() => answers[0]?.());
  await wait(60);
  finger.end({ x: 200 });
  await wait(0);
  expect(onDone.mock.calls).toEqual([[100]]);
});

it('follows an owner that allows less, once the finger is gone', async () => {
  const finger = await touchTrack(<Owner most={50} />);
  finger.activate({ x: 160 });
  await wait(0);
  act(() => answers[0]?.());
  finger.end({ x: 160 });
  await wait(0);
  expect(onDone.mock.calls).toEqual([[80]]);
  expect(screen.getByRole('slider')).toHaveAttribute('aria-valuenow', '50');
});

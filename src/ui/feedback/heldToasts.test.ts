import { createElement } from 'react';
import { MOTION_DURATION } from '@/ui/motion/motionTokens';
import { holdToast, holdToastsBack, releaseAllToasts, toastsAt, useHeldToasts } from './heldToasts';

beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  releaseAllToasts();
  jest.useRealTimers();
});

const show = (id: string, duration = Number.POSITIVE_INFINITY) =>
  holdToast({ id, duration, position: 'top-center', view: createElement('p') });
const wait = (ms: number) => jest.advanceTimersByTime(ms);
/** Until the front one has come into sight. */
const appear = () => wait(MOTION_DURATION.standard);
/** From the front to the back. */
const held = () =>
  useHeldToasts
    .getState()
    .map(({ id }) => id)
    .reverse()
    .join(' ');

it('gives every toast its whole time in front', () => {
  show('error', 3000);
  wait(500);
  show('award', 3000);
  appear();
  wait(2900);
  expect(held()).toBe('award error');
  wait(100);
  expect(held()).toBe('error');
  appear();
  wait(2400);
  expect(held()).toBe('error');
  wait(100);
  expect(held()).toBe('');
});

it('lets what passes in front of running work, whose outcome comes to the front', () => {
  show('copied', 3000);
  show('sending');
  expect(held()).toBe('sending copied');
  appear();
  wait(3000);
  expect(held()).toBe('copied sending');
  show('award', 3000);
  show('sending', 2000);
  expect(held()).toBe('sending award copied');
  appear();
  wait(2000);
  expect(held()).toBe('award copied');
});

it('keeps what can wait until the last form or sheet is closed, and then gives it its whole time', () => {
  const shown = () => toastsAt(useHeldToasts.getState(), 'top-center').map(({ id }) => id);
  holdToast({
    id: 'offer',
    duration: 3000,
    position: 'top-center',
    canWait: true,
    view: createElement('p'),
  });
  const closings = [holdToastsBack(), holdToastsBack()];
  show('error', 2000);
  appear();
  wait(2000);
  expect(shown()).toEqual([]);
  wait(60_000);
  closings[0]?.();
  expect(shown()).toEqual([]);
  closings[1]?.();
  expect(shown()).toEqual(['offer']);
  appear();
  wait(2900);
  expect(shown()).toEqual(['offer']);
  wait(100);
  expect(shown()).toEqual([]);
});

it('does not bring back what its outcome has covered', () => {
  const show = (id: string, isInterim = false) =>
    holdToast({ id, duration: 2000, position: 'top-center', isInterim, view: createElement('p') });
  show('collect submitted', true);
  show('winnings collected');
  appear();
  wait(2000);
  expect(useHeldToasts.getState()).toEqual([]);
});

it('drops the oldest of too many, but never running work', () => {
  show('sending');
  for (const id of ['1', '2', '3', '4', '5', '6']) show(id, 3000);
  expect(held()).toBe('6 5 4 3 2 sending');
});

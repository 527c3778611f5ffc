import { renderHook } from '@testing-library/react';
import { createElement } from 'react';
import { MOTION_DURATION } from '@/ui/motion/motionTokens';
import { holdToast, holdToastsBack, releaseAllToasts, toastsAt, useHeldToasts } from './heldToasts';
import { useIsMoneyForm } from './moneyForms';

beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  releaseAllToasts();
  jest.useRealTimers();
});

const show = (id: string, duration = Number.POSITIVE_INFINITY) =>
  holdToast({ id, duration, position: 'top-center', view: createElement('p') });
const wait = (ms: number) => jest.advanceTimersByTime(ms);
const showStep = (id: string) =>
  holdToast({ id, duration: 2000, position: 'top-center', isInterim: true, view: createElement('p') });
const showBonus = (id: string) =>
  holdToast({ id, duration: 3000, position: 'top-center', isBonus: true, view: createElement('p') });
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
  showStep('collect submitted');
  show('winnings collected', 2000);
  appear();
  wait(2000);
  expect(useHeldToasts.getState()).toEqual([]);
});

it('drops the oldest of too many, but never running work, nor an end for a step', () => {
  show('sending');
  for (const id of ['1', '2', '3', '4', '5', '6']) show(id, 3000);
  expect(held()).toBe('6 5 4 3 2 sending');
  showStep('matched');
  expect(held()).toBe('6 5 4 3 2 matched sending');
});

it('lets an end have its whole time before a step, which never takes its place', () => {
  show('sold', 3000);
  appear();
  wait(600);
  showStep('sold');
  showStep('another order');
  expect(held()).toBe('sold another order');
  wait(2300);
  expect(held()).toBe('sold another order');
  wait(100);
  expect(held()).toBe('another order');
});

it('tells a bonus after what it is for, even after its steps, which it does not make old', () => {
  showStep('submitted');
  showBonus('+7');
  expect(held()).toBe('submitted +7');
  show('sold', 4000);
  showBonus('+14');
  expect(held()).toBe('sold +14 +7');
  for (const id of ['1', '2', '3', '4']) show(id, 3000);
  showBonus('+21');
  expect(held()).toBe('4 3 2 1 sold');
});

it('tells a bonus after the first turn of what stays', () => {
  show('bought, share it');
  showBonus('+7');
  expect(held()).toBe('bought, share it +7');
  appear();
  wait(3000);
  expect(held()).toBe('+7 bought, share it');
  appear();
  wait(3000);
  showBonus('+14');
  expect(held()).toBe('+14 bought, share it');
});

it('tells news once money is no longer being moved, and what went wrong at once', () => {
  const shown = () => toastsAt(useHeldToasts.getState(), 'top-center').map(({ id }) => id);
  holdToast({ id: 'news', duration: 3000, position: 'top-center', isNews: true, view: createElement('p') });
  const form = renderHook(useIsMoneyForm);
  expect(shown()).toEqual([]);
  show('error', 2000);
  expect(shown()).toEqual(['error']);
  appear();
  wait(60_000);
  expect(shown()).toEqual([]);
  form.unmount();
  expect(shown()).toEqual(['news']);
});

import {
  getConfirmOffset,
  getConfirmProgress,
  isPushConfirmed,
  MAX_DRAG,
  SWIPE_THRESHOLD,
} from './confirmDrag';
import { getActionWidth, getPanelWidth } from './SwipeableRow';
import { getSwipeTravel, isSwipeArmed, isSwipeCommitted } from './swipeTravel';

describe('a slide along its track', () => {
  const travel = getSwipeTravel(350, 50, 0);

  it('is armed near the end and stays so for a trembling finger', () => {
    const between = (travel.disarmOffset + travel.completionOffset) / 2;
    expect(isSwipeArmed(between, false, travel)).toBe(false);
    expect(isSwipeArmed(travel.completionOffset, false, travel)).toBe(true);
    expect(isSwipeArmed(between, true, travel)).toBe(true);
    expect(isSwipeArmed(travel.disarmOffset, true, travel)).toBe(false);
  });

  it.each([
    ['armed, between the marks', { offset: 240, isArmed: true, velocity: 0 }, true],
    ['far, but not armed', { offset: 240, isArmed: false, velocity: 0 }, false],
    ['a fling past its least way', { offset: 170, isArmed: false, velocity: 901 }, true],
    ['a fling that is too short', { offset: 160, isArmed: false, velocity: 3000 }, false],
    ['thrown back', { offset: 170, isArmed: false, velocity: -2000 }, false],
  ])('let go %s', (_how, release, isCommitted) => {
    expect(isSwipeCommitted(release, travel)).toBe(isCommitted);
  });

  it('goes nowhere before it is laid out', () => {
    expect(getSwipeTravel(0, 52, 4).maxOffset).toBe(0);
    expect(getSwipeTravel(40, 52, 4).maxOffset).toBe(0);
  });
});

describe('a push upwards', () => {
  it('follows the finger up, and gives way a fifth when pulled down', () => {
    expect(getConfirmOffset(100)).toBe(20);
    expect(getConfirmOffset(-50)).toBe(-50);
    expect(getConfirmOffset(-1000)).toBe(1.2 * MAX_DRAG);
    expect(getConfirmProgress(getConfirmOffset(100))).toBe(0);
    expect(getConfirmProgress(2 * SWIPE_THRESHOLD)).toBe(1);
  });

  it('confirms at the threshold, or flicked most of the way', () => {
    const most = SWIPE_THRESHOLD * 0.8;
    expect(isPushConfirmed(SWIPE_THRESHOLD, 0)).toBe(true);
    expect(isPushConfirmed(most, 0)).toBe(false);
    expect(isPushConfirmed(most, -1000)).toBe(true);
    expect(isPushConfirmed(SWIPE_THRESHOLD * 0.5, -3000)).toBe(false);
  });
});

it('gives the buttons of a row one width, wider where one has a label', () => {
  const action = { key: 'a', icon: null, onPress: () => undefined };
  expect(getActionWidth([action, { ...action, label: 'Pin' }])).toBe(88);
  expect(getActionWidth([action], 0)).toBe(64);
  expect(getActionWidth([action], 70)).toBe(70);
  expect(getPanelWidth(3, 64)).toBe(216);
  expect(getPanelWidth(0, 64)).toBe(0);
});

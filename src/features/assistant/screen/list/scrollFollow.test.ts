import {
  initialAskNuvraScrollFollowState,
  reduceAskNuvraScrollFollowState as reduce,
  type ScrollFollowAction,
  shouldShowAskNuvraScrollToLatest,
} from './scrollFollow';

const after = (...actions: ScrollFollowAction[]) => actions.reduce(reduce, initialAskNuvraScrollFollowState);

const asked = { type: 'turnSubmitted', anchorIndex: 2 } as const;
const room = (size: number) => ({ type: 'anchorSpaceChanged', size }) as const;
const end = (visible: boolean) => ({ type: 'endVisibilityChanged', visible }) as const;
const drag = { type: 'dragStarted' } as const;
const jump = { type: 'jumpToLatest' } as const;

test.each([
  ['a conversation that was opened', [], true, false],
  ['an answer that fits below its question', [asked, room(0.6)], false, false],
  ['an answer that has outgrown the room', [asked, room(0.5)], true, false],
  ['one that outgrows it after the person has moved away', [asked, drag, room(0), end(false)], false, true],
  ['coming back by hand', [asked, room(0), drag, end(false), end(true)], true, false],
  ['coming back while the answer still fits', [asked, drag, end(false), end(true)], false, false],
  ['the jump to the end', [asked, drag, end(false), jump], true, false],
  ['another conversation', [asked, drag, end(false), { type: 'reset' }], true, false],
] as const)('%s', (_, actions, isFollowing, showsJump) => {
  const state = after(...actions);
  expect([state.isFollowing, shouldShowAskNuvraScrollToLatest(state)]).toEqual([isFollowing, showsJump]);
});

test('nothing is drawn anew for what changes nothing', () => {
  const overflowed = after(asked, room(0));
  expect(reduce(overflowed, room(0))).toBe(overflowed);
  expect(reduce(overflowed, end(true))).toBe(overflowed);
});

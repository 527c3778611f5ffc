/** Whether the conversation keeps following its newest words, and when it offers to jump to them. */
export interface AskNuvraScrollFollowState {
  /** The question at the top of the list since it was asked; null when none is held there. */
  anchorIndex: number | null;
  endVisible: boolean;
  /** The answer has outgrown the room that was kept for it below its question. */
  hasOverflowedAnchorSpace: boolean;
  isFollowing: boolean;
  /** The person has moved the list away, and not come back. */
  userInterrupted: boolean;
}

export type ScrollFollowAction =
  | { type: 'reset' }
  | { type: 'turnSubmitted'; anchorIndex: number }
  /** `size` is what is left of the room, in layout points. */
  | { type: 'anchorSpaceChanged'; size: number }
  | { type: 'dragStarted' }
  | { type: 'endVisibilityChanged'; visible: boolean }
  | { type: 'jumpToLatest' };

export const initialAskNuvraScrollFollowState: AskNuvraScrollFollowState = {
  anchorIndex: null,
  endVisible: true,
  hasOverflowedAnchorSpace: false,
  isFollowing: true,
  userInterrupted: false,
};

/** Less than this is no room any more. */
const NO_ROOM = 0.5;

/** The next state; the very same one when there was nothing to change. */
export function reduceAskNuvraScrollFollowState(
  state: AskNuvraScrollFollowState,
  action: ScrollFollowAction,
): AskNuvraScrollFollowState {
  switch (action.type) {
    case 'reset':
      return initialAskNuvraScrollFollowState;
    case 'turnSubmitted':
      return {
        ...initialAskNuvraScrollFollowState,
        anchorIndex: action.anchorIndex,
        isFollowing: false,
      };
    case 'anchorSpaceChanged':
      if (action.size > NO_ROOM || state.hasOverflowedAnchorSpace) return state;
      return { ...state, hasOverflowedAnchorSpace: true, isFollowing: !state.userInterrupted };
    case 'dragStarted':
      return changed(state, { isFollowing: false, userInterrupted: true });
    case 'endVisibilityChanged': {
      if (!action.visible) return changed(state, { endVisible: false });
      const isFollowing = state.anchorIndex === null || state.hasOverflowedAnchorSpace;
      return changed(state, { endVisible: true, userInterrupted: false, isFollowing });
    }
    case 'jumpToLatest':
      return changed(state, { endVisible: true, isFollowing: true, userInterrupted: false });
  }
}

function changed(
  state: AskNuvraScrollFollowState,
  changes: Partial<AskNuvraScrollFollowState>,
): AskNuvraScrollFollowState {
  const next = { ...state, ...changes };
  const keys = Object.keys(changes) as (keyof AskNuvraScrollFollowState)[];
  return keys.every((key) => next[key] === state[key]) ? state : next;
}

export const shouldShowAskNuvraScrollToLatest = ({
  userInterrupted,
  endVisible,
}: AskNuvraScrollFollowState): boolean => userInterrupted && !endVisible;

import type { FlashListRef } from '@shopify/flash-list';
import { useEffect, useEffectEvent, useReducer, useRef, useState } from 'react';
import type { LayoutChangeEvent, NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import type { AssistantMessage } from '../../conversation/conversationState';
import {
  initialAskNuvraScrollFollowState,
  reduceAskNuvraScrollFollowState,
  shouldShowAskNuvraScrollToLatest,
} from './scrollFollow';

const NEAR_END = 40;

const lastQuestionIndex = (messages: readonly AssistantMessage[]) =>
  messages.findLastIndex(({ role }) => role === 'user');

/** A question that was just asked is held at the top; a conversation that was opened begins at its end. */
const openAt = (messages: readonly AssistantMessage[]) =>
  messages.at(-1)?.status === 'sending'
    ? reduceAskNuvraScrollFollowState(initialAskNuvraScrollFollowState, {
        type: 'turnSubmitted',
        anchorIndex: lastQuestionIndex(messages),
      })
    : initialAskNuvraScrollFollowState;

/**
 * Holds a new question at the top of the list while its answer grows below it, and follows the answer once it has
 * outgrown the screen. Whoever scrolls away is left alone.
 */
export function useScrollFollow(messages: readonly AssistantMessage[]) {
  const list = useRef<FlashListRef<AssistantMessage>>(null);
  const [state, dispatch] = useReducer(reduceAskNuvraScrollFollowState, messages, openAt);
  /** Kept free below the answer, so that its question can stand at the top. */
  const [space, setSpace] = useState(0);
  const sizes = useRef({ content: 0, viewport: 0, footer: 0, offset: 0 });
  /** The question has not been brought to the top yet. */
  const isArriving = useRef(state.anchorIndex !== null);

  function scrollToEnd(animated: boolean): void {
    const { content, viewport } = sizes.current;
    list.current?.scrollToOffset({ offset: Math.max(0, content - viewport), animated });
  }

  function settle() {
    const { viewport, footer } = sizes.current;
    if (state.anchorIndex !== null && viewport > 0) {
      const question = list.current?.getLayout(state.anchorIndex);
      const last = list.current?.getLayout(messages.length - 1);
      const size =
        question && last ? Math.max(0, viewport - footer - (last.y + last.height - question.y)) : space;
      dispatch({ type: 'anchorSpaceChanged', size });
      if (Math.abs(size - space) > 0.5) return setSpace(size);
    }
    if (isArriving.current || state.isFollowing) scrollToEnd(isArriving.current);
    isArriving.current = false;
  }

  const questionIndex = lastQuestionIndex(messages);
  const questionId = messages[questionIndex]?.id;
  const seenQuestion = useRef(questionId);
  const holdQuestion = useEffectEvent(() => {
    if (seenQuestion.current === questionId) return;
    seenQuestion.current = questionId;
    isArriving.current = true;
    dispatch({ type: 'turnSubmitted', anchorIndex: questionIndex });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: it runs for each new question.
  useEffect(() => holdQuestion(), [questionId]);

  return {
    list,
    space,
    showsJump: shouldShowAskNuvraScrollToLatest(state),
    jumpToLatest(): void {
      dispatch({ type: 'jumpToLatest' });
      scrollToEnd(true);
    },
    /** For what stands below the messages. */
    onFooterLayout({ nativeEvent }: LayoutChangeEvent): void {
      sizes.current.footer = nativeEvent.layout.height;
      settle();
    },
    listEvents: {
      onLayout({ nativeEvent }: LayoutChangeEvent): void {
        sizes.current.viewport = nativeEvent.layout.height;
        settle();
      },
      onContentSizeChange(_width: number, height: number): void {
        sizes.current.content = height;
        settle();
      },
      onScrollBeginDrag: () => dispatch({ type: 'dragStarted' }),
      onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>): void {
        const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
        const left = contentSize.height - contentOffset.y - layoutMeasurement.height;
        const { offset, content } = sizes.current;
        sizes.current.offset = contentOffset.y;
        // A mouse wheel moves the list without dragging it.
        const isMovedUp = contentOffset.y < offset - 1 && Math.abs(contentSize.height - content) < 1;
        if (isMovedUp && left >= NEAR_END) dispatch({ type: 'dragStarted' });
        dispatch({ type: 'endVisibilityChanged', visible: left < NEAR_END });
      },
    },
  };
}

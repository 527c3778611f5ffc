import { createContext, type ReactNode, use, useRef, useState } from 'react';
import {
  ScrollView,
  type ScrollViewInstance,
  type ScrollViewProps,
  View,
  type ViewProps,
} from 'react-native';
import { Button, type ButtonProps } from '@/ui/controls/Button';
import { useIsMoneyForm } from '@/ui/feedback/moneyForms';
import { useIsJustShown } from '@/ui/gestures/useIsJustShown';
import { useTranslation } from '@/ui/language';

interface Measures {
  content: number;
  /** Once it has been laid out. It can be none at all: large text and a notice take much. */
  room?: number;
  offset: number;
}

interface FormSight {
  /** Something that the form says is below what can be seen. */
  isCut: boolean;
  /** How often that has changed. */
  changes: number;
  showMore(): void;
  measure(changes: Partial<Measures>): void;
  hold(scroll: ScrollViewInstance | null): void;
}

const SightContext = createContext<FormSight | undefined>(undefined);

/** For what confirms: whether the form around it can be seen to its end, and the way there. */
export const useFormSight = () => use(SightContext);

/** Below the last line, where nothing is missed. */
const SPACE = 8;
const ROUNDING = 2;
/** So much of what could be seen comes along when somebody goes on. */
const OVERLAP = 40;

interface MoneyFormProps extends ViewProps {
  /** Puts the keypad away, for as long as that is in the way. */
  makeRoom?: () => void;
  children: ReactNode;
}

/**
 * A form in which money is entered or confirmed: a `MoneyFormText`, and under it the keypad and the action. Whatever the
 * size of the phone and of its text, nobody confirms costs, warnings or terms that they can't see: until they can, the
 * action leads there. News wait until the form is closed.
 */
export function MoneyForm({ makeRoom, children, ...view }: MoneyFormProps) {
  useIsMoneyForm();
  const [{ isCut, changes }, setCut] = useState({ isCut: false, changes: 0 });
  const measures = useRef<Measures>({ content: 0, offset: 0 });
  const scroll = useRef<ScrollViewInstance>(null);
  const measure = (measured: Partial<Measures>) => {
    const { content, room, offset } = Object.assign(measures.current, measured);
    const isNowCut = room !== undefined && content - room - offset > SPACE + ROUNDING;
    setCut((before) =>
      before.isCut === isNowCut ? before : { isCut: isNowCut, changes: before.changes + 1 },
    );
  };
  const hold = (instance: ScrollViewInstance | null) => {
    scroll.current = instance;
  };
  const showMore = () => {
    const { room = 0, offset } = measures.current;
    if (makeRoom) makeRoom();
    else scroll.current?.scrollTo({ y: offset + Math.max(room - OVERLAP, OVERLAP) });
  };
  return (
    <SightContext value={{ isCut, changes, showMore, measure, hold }}>
      <View {...view}>{children}</View>
    </SightContext>
  );
}

interface MoneyFormTextProps extends ScrollViewProps {
  /** Of the sheet that holds the form. */
  scrollRef?: (scrollable: object | null) => void;
}

/** What such a form says. It scrolls where there is no room for all of it. */
export function MoneyFormText({
  scrollRef,
  contentContainerStyle,
  onLayout,
  onContentSizeChange,
  ...scroll
}: MoneyFormTextProps) {
  const { hold, measure } = use(SightContext) ?? {};
  return (
    <ScrollView
      showsVerticalScrollIndicator={false}
      scrollEventThrottle={16}
      {...scroll}
      contentContainerStyle={[contentContainerStyle, END]}
      ref={(instance) => {
        hold?.(instance);
        scrollRef?.(instance);
      }}
      onLayout={(event) => {
        measure?.({ room: event.nativeEvent.layout.height });
        onLayout?.(event);
      }}
      onContentSizeChange={(width, content) => {
        measure?.({ content });
        onContentSizeChange?.(width, content);
      }}
      onScroll={({ nativeEvent }) => measure?.({ offset: nativeEvent.contentOffset.y })}
    />
  );
}

const END = { paddingBottom: SPACE };

interface MoneyFormButtonProps extends ButtonProps {
  /** It confirms. Until it does, it does not say so either. */
  isFinal?: boolean;
}

/**
 * Goes on from such a form, once it can be seen to its end. While it is loading, it says itself what is being quoted,
 * signed or sent.
 */
export function MoneyFormButton({ isFinal = false, onPress, ...button }: MoneyFormButtonProps) {
  const { t } = useTranslation();
  const sight = useFormSight();
  // A second tap on "Continue" is not meant for what takes its place.
  const isTooEarly = useIsJustShown(sight?.changes || null) && isFinal;
  if (!sight?.isCut || (isFinal && button.loading)) {
    return <Button {...button} disabled={button.disabled || isTooEarly} onPress={onPress} />;
  }
  if (!isFinal) return <Button {...button} onPress={sight.showMore} />;
  return (
    // Another button, not the same with another name: whoever has reached for it must not find that it confirms now. Nor
    // does it wait for what the other one waits for, which may be what is out of sight.
    <Button
      {...button}
      key="more"
      disabled={false}
      leftIcon={undefined}
      onPress={sight.showMore}
      testID="form.more"
    >
      {t('common.continue', 'Continue')}
    </Button>
  );
}

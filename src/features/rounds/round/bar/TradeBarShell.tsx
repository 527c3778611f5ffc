import type { ReactNode } from 'react';
import { View } from 'react-native';
import { GestureDetector, usePanGesture } from 'react-native-gesture-handler';
import { useUnistyles } from 'react-native-unistyles';
import { scheduleOnRN } from 'react-native-worklets';
import { selectIsBalanceHidden, usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';
import { useShownAmount } from '@/features/dock/useShownAmount';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useNoticeRoom } from '@/ui/feedback/noticeRoom';
import { MoneyForm, MoneyFormText } from '@/ui/inputs/MoneyForm';
import { useTranslation } from '@/ui/language';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { useHasLargeText } from '@/ui/layout/largeText';
import { useAppSafeAreaInsets } from '@/ui/layout/safeArea';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { NUVRA_SPACING } from '@/ui/theme/tokens';
import { tradeBarStyles as styles } from './tradeBarStyles';

interface TradeBarShellProps {
  title: string;
  children?: ReactNode;
  /** Stays in sight while the body scrolls. */
  footer?: ReactNode;
  /** Dollars, as a number or as text. */
  balance?: number | string | null;
  /** Names the cash that no bet can spend. */
  cashElsewhere?: string;
  /** The balance shows only where it can be added to. */
  onDeposit?: () => void;
  /** Makes the title a way back. A swipe down does the same. */
  onBack?: () => void;
  onCollapse?: () => void;
  expanded?: boolean;
  /** Something is on its way: nothing here can be pressed. */
  busy?: boolean;
  /** Its footer moves money. `makeRoom` puts the keypad away. */
  form?: { makeRoom?: () => void };
}

const MOST_OF_WINDOW = 0.66;
/** What of the page stays in sight above. */
const LEAST_PAGE = 96;
const CLAIMED_AFTER = 8;
const SWIPED_AFTER = 24;

/** The sheet at the foot of a round, in which everything is traded. */
export function TradeBarShell({
  title,
  children,
  footer,
  balance,
  cashElsewhere,
  onDeposit,
  onBack,
  onCollapse,
  expanded = true,
  busy = false,
  form,
}: TradeBarShellProps) {
  const { t } = useTranslation();
  const { height } = useAppDimensions();
  const { top, bottom } = useAppSafeAreaInsets();
  const hasLargeText = useHasLargeText();
  const most = height - top - useNoticeRoom() - LEAST_PAGE;
  const maxHeight = hasLargeText ? most : Math.min(height * MOST_OF_WINDOW, most);
  const onHandle = onCollapse ?? onBack;
  const onSwipeDown = onBack ?? (expanded ? onCollapse : undefined);
  const swipe = usePanGesture({
    enabled: !busy && onSwipeDown !== undefined,
    activeOffsetY: CLAIMED_AFTER,
    failOffsetX: [-CLAIMED_AFTER, CLAIMED_AFTER],
    testID: 'upOrDown.trade.swipe',
    onDeactivate: ({ translationY, canceled }) => {
      'worklet';
      if (!canceled && translationY > SWIPED_AFTER && onSwipeDown) scheduleOnRN(onSwipeDown);
    },
  });
  const Frame = form ? MoneyForm : View;
  const purse = onDeposit && (
    <Balance balance={balance} cashElsewhere={cashElsewhere} disabled={busy} onPress={onDeposit} />
  );
  // In the header, large text and a notice together would leave no room for the stake.
  const doesPurseScroll = hasLargeText && expanded;
  return (
    <Frame
      {...form}
      testID="upOrDown.tradeSheet"
      style={[styles.sheet, { maxHeight, paddingBottom: bottom + NUVRA_SPACING.sm }]}
    >
      <GestureDetector gesture={swipe}>
        <View style={styles.handleArea}>
          {onHandle && (
            <MotionPressable
              accessibilityRole="button"
              accessibilityLabel={
                expanded
                  ? t('upOrDown.trade.collapse', 'Collapse sheet')
                  : t('upOrDown.trade.expand', 'Expand sheet')
              }
              accessibilityState={{ expanded }}
              disabled={busy}
              hitSlop={8}
              onPress={onHandle}
              testID="upOrDown.trade.handle"
              style={styles.handle}
            >
              <View style={styles.grabber} />
            </MotionPressable>
          )}
        </View>
      </GestureDetector>
      <View style={[styles.header, hasLargeText && styles.wrapped]}>
        {onBack ? (
          <MotionPressable
            accessibilityRole="button"
            disabled={busy}
            hitSlop={8}
            onPress={onBack}
            testID="upOrDown.trade.back"
            style={styles.title}
          >
            <Text variant="heading">{`‹ ${title}`}</Text>
          </MotionPressable>
        ) : (
          <Text variant="heading" accessibilityRole="header" style={styles.title}>
            {title}
          </Text>
        )}
        {!doesPurseScroll && purse}
      </View>
      {expanded && (
        <>
          <MoneyFormText
            keyboardShouldPersistTaps="handled"
            showsVerticalScrollIndicator={false}
            style={styles.body}
            contentContainerStyle={styles.bodyContent}
          >
            {doesPurseScroll && purse}
            {children}
          </MoneyFormText>
          {footer && <View style={styles.footer}>{footer}</View>}
        </>
      )}
    </Frame>
  );
}

function Balance({
  balance,
  cashElsewhere,
  disabled,
  onPress,
}: Pick<TradeBarShellProps, 'balance' | 'cashElsewhere'> & { disabled: boolean; onPress: () => void }) {
  const { t } = useTranslation();
  const amount = balance === null || balance === '' ? Number.NaN : Number(balance);
  const shown = useShownAmount(amount.toFixed(2));
  const isHidden = usePortfolioStore(selectIsBalanceHidden);
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.purse}>
      <MotionPressable
        accessibilityRole="button"
        accessibilityLabel={t('upOrDown.trade.deposit', 'Add funds')}
        disabled={disabled}
        hitSlop={8}
        onPress={onPress}
        style={styles.balance}
        testID="upOrDown.deposit"
      >
        <Text variant="bodySmall" fontWeight="semiBold" align="right" style={tabularFigures}>
          {`${Number.isFinite(amount) ? shown : '—'} pUSD`}
        </Text>
        {/* Not every font has a plus sign of this width. */}
        <NativeIcon name="add" size={16} color={colors.typography} />
      </MotionPressable>
      {cashElsewhere && !isHidden && (
        <Text variant="caption" color="secondary" align="right" testID="upOrDown.cashElsewhere">
          {cashElsewhere}
        </Text>
      )}
    </View>
  );
}

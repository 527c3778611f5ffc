import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { HIDDEN } from '@/core/assets/formatters/hidden';
import { formatUsd } from '@/core/figures';
import type { MoneyOnItsWay } from '@/core/moneyOnItsWay';
import { getWinColor, getWinTint } from '@/features/positions/chips/scoreboardColors';
import { Button } from '@/ui/controls/Button';
import { type IconFamily, NativeIcon } from '@/ui/controls/NativeIcon';
import { Card } from '@/ui/display/Card';
import { type Translate, useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import type { AppTheme } from '@/ui/theme/theme';
import type { NeedsYouAction } from './headerRecords';

interface CardTexts {
  icon: string;
  family?: IconFamily;
  kicker: string;
  /** The amount of what was won or has arrived, or else what there is to say. */
  line: string;
  button: string;
}

/** Wins and arrivals are good news; the rest asks for attention. */
const isWin = ({ kind }: NeedsYouAction) => kind === 'collect' || kind === 'deposit-arrived';

/** Money that merely moves, has never left or has most likely arrived long ago is nothing to worry about. */
const CALM: readonly (MoneyOnItsWay['stage'] | undefined)[] = ['moving', 'undone', 'unclear'];

function getTone({ kind, movement }: NeedsYouAction, { colors }: AppTheme): string {
  if (CALM.includes(movement?.stage)) return colors.secondaryText;
  return kind === 'reimport' || movement?.stage === 'stuck' ? colors.down : colors.warning;
}

function describeStage(
  stage: MoneyOnItsWay['stage'],
  t: Translate,
): Pick<CardTexts, 'icon' | 'family' | 'kicker'> {
  switch (stage) {
    case 'moving':
      return { icon: 'swap-horizontal-outline', kicker: t('relay.status.underWay', 'On its way') };
    case 'unfinished':
      return { icon: 'time-outline', kicker: t('portfolio.needsYou.unfinished', 'Not finished yet') };
    case 'returned':
      return { icon: 'arrow-undo-outline', kicker: t('relay.status.sentBack', 'Sent back') };
    case 'undone':
      return {
        icon: 'information-circle-outline',
        kicker: t('portfolio.needsYou.undone', 'Didn’t go through'),
      };
    case 'unclear':
      return {
        icon: 'help-circle-outline',
        kicker: t('portfolio.needsYou.unclear', 'We can’t tell any more'),
      };
    default:
      return {
        icon: 'alert-circle',
        family: 'MaterialCommunityIcons',
        kicker: t('portfolio.needsYou.stuck', 'Needs support'),
      };
  }
}

function getCardTexts(action: NeedsYouAction, isBalanceHidden: boolean, t: Translate): CardTexts {
  const { kind, amount, detail = '', expiresIn = '', movement } = action;
  if (movement) return { ...describeStage(movement.stage, t), line: detail, button: movement.action };
  switch (kind) {
    case 'deposit-arrived':
      return {
        icon: 'add-circle',
        kicker: t('portfolio.needsYou.arrived', 'Just arrived'),
        line: isBalanceHidden
          ? HIDDEN
          : amount === undefined
            ? t('portfolio.needsYou.newBalance', 'New balance')
            : `≈ ${formatUsd(amount)}`,
        button: t('portfolio.needsYou.convert', 'Convert'),
      };
    case 'collect':
      return {
        icon: 'trophy',
        kicker: detail || t('portfolio.needsYou.won', 'You called it'),
        line: isBalanceHidden ? HIDDEN : formatUsd(amount),
        button: t('portfolio.needsYou.collect', 'Collect'),
      };
    case 'expiring':
      return {
        icon: 'time-outline',
        kicker: t('portfolio.needsYou.expiring', 'Order expires in {{time}}', { time: expiresIn }),
        line: detail,
        button: t('portfolio.needsYou.review', 'Review'),
      };
    case 'old-safe':
      return {
        icon: 'swap-horizontal-outline',
        kicker: t('oldSafe.title', 'Move your funds'),
        line: amount === undefined ? detail : isBalanceHidden ? HIDDEN : formatUsd(amount),
        button: t('dock.moveFunds', 'Move funds'),
      };
    default:
      return {
        icon: 'alert-circle',
        family: 'MaterialCommunityIcons',
        kicker: t('portfolio.needsYou.reimport', 'Re-import needed'),
        line: detail,
        button: t('portfolio.needsYou.fix', 'Fix'),
      };
  }
}

interface ActionCardProps {
  action: NeedsYouAction;
  isBalanceHidden: boolean;
}

/** One thing that waits for the person, and what to do about it. */
export function ActionCard({ action, isBalanceHidden }: ActionCardProps) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  const { kind, title, movement, onPress, onDismiss } = action;
  const { icon, family, kicker, line, button } = getCardTexts(action, isBalanceHidden, t);
  const isGood = isWin(action);
  const tone = isGood ? getWinColor(theme) : getTone(action, theme);
  const testID = `portfolio.needs-you.${kind}`;
  return (
    <Card style={[styles.card, isGood && { borderColor: getWinTint(theme) }]} testID={testID}>
      <View style={styles.kicker}>
        <NativeIcon name={icon} family={family} size={13} color={tone} />
        <Text
          variant="small"
          fontWeight="semiBold"
          transform="uppercase"
          letterSpacing={0.6}
          numberOfLines={1}
          style={[styles.kickerText, { color: tone }]}
        >
          {kicker}
        </Text>
        {onDismiss && (
          <MotionPressable
            feedback="compact"
            accessibilityRole="button"
            accessibilityLabel={t('portfolio.needsYou.dismiss', 'Dismiss {{title}}', { title })}
            hitSlop={14}
            onPress={onDismiss}
            testID={`${testID}.dismiss`}
          >
            <NativeIcon name="close" size={18} color={theme.colors.secondaryText} />
          </MotionPressable>
        )}
      </View>
      <Text variant="bodySmall" fontWeight="semiBold" numberOfLines={movement ? 3 : 2}>
        {movement?.amount && `${isBalanceHidden ? HIDDEN : movement.amount} · `}
        {title}
      </Text>
      <View style={styles.footer}>
        {isGood ? (
          <Text variant="body" fontWeight="bold" numberOfLines={1} style={[styles.line, { color: tone }]}>
            {line}
          </Text>
        ) : (
          // What is said of money is never cut: it may end in a warning.
          <Text
            variant="caption"
            color="secondary"
            numberOfLines={movement ? undefined : 3}
            style={styles.line}
          >
            {line}
          </Text>
        )}
        {onPress && (
          <Button
            variant={isGood ? 'primary' : 'secondary'}
            size="extrasmall"
            elevated={false}
            onPress={onPress}
            testID={`${testID}.action`}
          >
            {button}
          </Button>
        )}
      </View>
    </Card>
  );
}

const styles = StyleSheet.create(({ spacing, border }) => ({
  card: { flex: 1, gap: spacing.sm, borderWidth: border.width, borderColor: border.color },
  kicker: { minHeight: 18, flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
  kickerText: { flex: 1 },
  // A button that leaves the text too little room stands under it.
  footer: {
    marginTop: 'auto',
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: spacing.md,
  },
  line: { flex: 1, minWidth: '50%', ...tabularFigures },
}));

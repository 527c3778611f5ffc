import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useServerTime } from '@/core/serverClock';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { isDarkTheme } from '@/ui/theme/theme';
import { ComboOddsPill } from '../ticket/ComboOddsPill';
import { ComboTicketStub } from '../ticket/ComboTicket';
import { getQuoteMsLeft } from './comboTexts';
import { type ReviewFigures, sayToWin } from './reviewFigures';

/** Holds the place of the odds until there is a combo. */
export function LockedStub({ pickCount }: { pickCount: number }) {
  const { t } = useTranslation();
  return (
    <ComboTicketStub>
      <View style={styles.line}>
        <View style={styles.grow}>
          <Text variant="body" color="primary" fontWeight="semiBold">
            {t('combo.stub.locked', 'Odds unlock at 2 picks')}
          </Text>
          <Text variant="caption" color="secondary">
            {t('combo.stub.addOne', 'Add one more outcome from any other event.')}
          </Text>
        </View>
        <View style={styles.countPill}>
          <Text variant="caption" color="primary" fontWeight="semiBold" testID="combo.pickCount">
            {t('combo.stub.count', '{{count}} of 2', { count: pickCount })}
          </Text>
        </View>
      </View>
    </ComboTicketStub>
  );
}

interface StakeStubProps {
  /** Dollars as they are typed; empty for none. */
  stake: string;
  figures: ReviewFigures;
  /** A press signs whatever pays as much. */
  isLeastPayout: boolean;
  isEditing: boolean;
  isLocked: boolean;
  isStacked: boolean;
  onEdit: () => void;
  /** When the quote that is shown runs out. */
  expiresAt: string | undefined;
  statusLine: string;
  /** What is wrong with the stake. */
  problem: string | null | undefined;
  children?: ReactNode;
}

/** The lower part of the ticket: what goes in, what can come back, and how firm that is. */
export function StakeStub(props: StakeStubProps) {
  const { stake, figures, isEditing, isLocked, isStacked, onEdit, problem } = props;
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  const { text, finance } = theme.semanticColors;
  // Lime can't be read on white.
  const winColor = isDarkTheme(theme) ? theme.colors.brandLime : finance.up;
  return (
    <ComboTicketStub>
      <View style={[styles.figures, isStacked && styles.stacked]}>
        <MotionPressable
          accessibilityRole="button"
          accessibilityLabel={t('combo.stake.label', 'Stake, {{amount}} dollars', { amount: stake || '0' })}
          accessibilityHint={t('combo.stake.hint', 'Opens the Nuvra amount keyboard')}
          disabled={isLocked}
          onPress={onEdit}
          style={[styles.figure, styles.stake, isStacked && styles.wide]}
          testID="combo.stake"
        >
          <Text variant="caption" color="secondary">
            {t('combo.stake.caption', 'Stake')}
          </Text>
          <View style={styles.amount}>
            <Text
              variant="h2"
              color={stake === '' ? 'tertiary' : 'primary'}
              numberOfLines={1}
              adjustsFontSizeToFit
              aria-live="polite"
              style={[tabularFigures, styles.shrink]}
              testID="combo.stake.amount"
            >
              ${stake || '0'}
              {isEditing ? '|' : ''}
            </Text>
            {!isLocked && <NativeIcon name="pencil" size={14} color={text.tertiary} />}
          </View>
        </MotionPressable>
        <View style={[styles.figure, isStacked && styles.wide]}>
          <Text variant="caption" color="secondary">
            {sayToWin(props.isLeastPayout, t)}
          </Text>
          <Text
            variant="h2"
            numberOfLines={1}
            adjustsFontSizeToFit
            style={[tabularFigures, { color: winColor }]}
            testID="combo.toWin"
          >
            {figures.toWin}
          </Text>
        </View>
      </View>
      {problem && (
        <Text
          variant="caption"
          style={[styles.problem, { color: finance.down }]}
          testID="combo.stake.problem"
        >
          {problem}
        </Text>
      )}
      {props.children && <View style={styles.presets}>{props.children}</View>}
      <View style={styles.line}>
        <ComboOddsPill odds={figures.odds} />
        <Text variant="caption" color="secondary" style={styles.grow} testID="combo.status">
          <Countdown expiresAt={props.expiresAt} otherwise={props.statusLine} />
        </Text>
      </View>
    </ComboTicketStub>
  );
}

interface CountdownProps {
  expiresAt: string | undefined;
  otherwise: string;
}

/** Each quote has a clock of its own: one that had stood still would begin with the time at which it stopped. */
export function Countdown({ expiresAt, otherwise }: CountdownProps) {
  return expiresAt ? <TimeLeft key={expiresAt} expiresAt={expiresAt} otherwise={otherwise} /> : otherwise;
}

/** Apart from the rest, which need not be drawn again each second. */
function TimeLeft({ expiresAt, otherwise }: CountdownProps) {
  const { t } = useTranslation();
  const msLeft = getQuoteMsLeft(expiresAt, useServerTime());
  if (msLeft === null) return otherwise;
  return t('combo.status.expires', 'Quote expires in {{seconds}}s', { seconds: Math.floor(msLeft / 1000) });
}

const styles = StyleSheet.create(({ spacing, radius, semanticColors: { surface } }) => ({
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  grow: { flex: 1 },
  shrink: { flexShrink: 1 },
  countPill: {
    paddingVertical: 3,
    paddingHorizontal: 10,
    borderRadius: radius.full,
    backgroundColor: surface.interactive,
  },
  figures: { flexDirection: 'row', gap: spacing.md, paddingBottom: spacing.md },
  problem: { paddingBottom: spacing.sm },
  presets: { paddingBottom: spacing.md },
  stacked: { flexDirection: 'column' },
  figure: { flexGrow: 1, flexShrink: 1, flexBasis: 0, gap: 2, paddingVertical: spacing.sm },
  wide: { flexBasis: 'auto' },
  stake: {
    paddingHorizontal: spacing.md,
    borderRadius: radius.lg,
    borderCurve: 'continuous',
    backgroundColor: surface.interactive,
  },
  amount: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: spacing.xs },
}));

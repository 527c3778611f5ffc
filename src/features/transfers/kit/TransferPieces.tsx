import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useSpokenAlert } from '@/ui/feedback/spokenAlert';
import { useTranslation } from '@/ui/language';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { AmountText } from '@/ui/text/AmountText';
import { Text } from '@/ui/text/Text';
import { textOfNode } from '@/ui/text/textOfNode';
import { TransferOutcome, type TransferOutcomeProps } from './TransferOutcome';
import { transferStyles as styles } from './transferStyles';
import { useStepHeading } from './useStepHeading';

// What the screens that move money are built from. Nothing here knows what is moved, or holds a state.

export interface TransferHeaderProps {
  title: string;
  subtitle?: string;
  /** Names what stands below, where that changes under the same title. */
  step?: string;
  /** Stands in the place of the back button. */
  leading?: ReactNode;
  onBack?: () => void;
  onClose?: () => void;
  /** Both buttons stay in sight and do nothing. */
  disabled?: boolean;
}

/** Both sides take their room even when they are empty, so that the title stays in the middle. */
export function TransferHeader({
  title,
  subtitle,
  step = title,
  leading,
  onBack,
  onClose,
  disabled = false,
}: TransferHeaderProps) {
  const { t } = useTranslation();
  const heading = useStepHeading(step);
  return (
    <View style={styles.header}>
      {leading ? (
        <View style={styles.headerButton}>{leading}</View>
      ) : (
        <HeaderButton
          icon="chevron-back"
          size={22}
          label={t('transfers.header.back', 'Go back')}
          disabled={disabled}
          onPress={onBack}
          testID="transfer.header.back"
        />
      )}
      <View style={styles.headerTitle}>
        <View ref={heading} accessible accessibilityRole="header">
          <Text variant="body" fontWeight="semiBold" align="center">
            {title}
          </Text>
        </View>
        {subtitle ? (
          <Text variant="caption" color="secondary" align="center">
            {subtitle}
          </Text>
        ) : null}
      </View>
      <HeaderButton
        icon="close"
        size={23}
        label={t('common.close', 'Close')}
        disabled={disabled}
        onPress={onClose}
        testID="transfer.header.close"
      />
    </View>
  );
}

interface HeaderButtonProps {
  icon: string;
  size: number;
  label: string;
  disabled: boolean;
  onPress?: () => void;
  testID: string;
}

function HeaderButton({ icon, size, label, disabled, onPress, testID }: HeaderButtonProps) {
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={disabled || !onPress}
      onPress={onPress}
      style={styles.headerButton}
      testID={testID}
    >
      {onPress && <NativeIcon name={icon} size={size} color={colors.typography} />}
    </MotionPressable>
  );
}

export interface TransferRowProps {
  label: string;
  value?: string;
  /** Makes the row a button that changes the value. */
  onPress?: () => void;
  testID?: string;
  /** Before the value. */
  leading?: ReactNode;
  /** In place of the value's text. */
  children?: ReactNode;
}

/** From larger text on, the value stands under its label. */
const LARGEST_SIDE_BY_SIDE = 1.3;

export function TransferRow({ label, value, onPress, testID, leading, children }: TransferRowProps) {
  const { colors } = useUnistyles().theme;
  const isStacked = useAppDimensions().fontScale > LARGEST_SIDE_BY_SIDE;
  const style = [styles.row, isStacked && styles.stacked];
  const content = (
    <>
      <Text variant="bodySmall" color="secondary" style={styles.shrink}>
        {label}
      </Text>
      <View style={styles.rowValue}>
        {leading}
        {children ?? (
          <Text variant="bodySmall" fontWeight="semiBold" style={styles.value}>
            {value}
          </Text>
        )}
        {onPress && <NativeIcon name="chevron-down" size={15} color={colors.secondaryText} />}
      </View>
    </>
  );
  if (!onPress) {
    return (
      <View testID={testID} style={style}>
        {content}
      </View>
    );
  }
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole="button"
      accessibilityLabel={`${label}, ${value ?? ''}`}
      onPress={onPress}
      testID={testID}
      style={style}
    >
      {content}
    </MotionPressable>
  );
}

/** Rows are known by their labels, so no two may be alike. */
export function TransferRows({ rows }: { rows: readonly TransferRowProps[] }) {
  return rows.map((row) => <TransferRow key={row.label} {...row} />);
}

interface TransferNoticeProps {
  children: ReactNode;
  /** Said aloud at once. */
  error?: boolean;
}

export function TransferNotice({ children, error = false }: TransferNoticeProps) {
  const { colors } = useUnistyles().theme;
  const alert = useSpokenAlert(error ? textOfNode(children) : undefined);
  return (
    <View style={styles.notice} {...alert}>
      <NativeIcon
        name={error ? 'alert-circle-outline' : 'information-circle-outline'}
        size={17}
        color={error ? colors.error : colors.secondaryText}
      />
      <Text variant="caption" color={error ? 'error' : 'secondary'} style={styles.flex}>
        {children}
      </Text>
    </View>
  );
}

/** One step of a transfer. */
export interface TransferTimelineEvent {
  key: string;
  title: string;
  /** How it stands with this step now. */
  detail: string;
  /** "done", "failed", or any other word for a step that is still ahead. */
  state: string;
}

interface TransferTimelineProps {
  events: readonly TransferTimelineEvent[];
  testID?: string;
}

export function TransferTimeline({ events, testID }: TransferTimelineProps) {
  const { colors } = useUnistyles().theme;
  const lookOf = (state: string) => {
    if (state === 'done')
      return { icon: 'checkmark', color: colors.primaryContent, mark: styles.eventComplete };
    if (state === 'failed') return { icon: 'close', color: colors.error, mark: styles.eventFailed };
    return { icon: 'ellipse-outline', color: colors.secondaryText };
  };
  return (
    <View testID={testID} style={styles.timeline}>
      {events.map(({ key, title, detail, state }, index) => {
        const { icon, color, mark } = lookOf(state);
        return (
          <View key={key} style={styles.event}>
            {index < events.length - 1 && <View style={styles.eventLine} />}
            <View style={[styles.eventMark, mark]}>
              <NativeIcon name={icon} size={13} color={color} />
            </View>
            <View style={styles.flex}>
              <Text
                variant="bodySmall"
                fontWeight="semiBold"
                color={state === 'failed' ? 'error' : 'primary'}
              >
                {title}
              </Text>
              <Text variant="caption" color="secondary">
                {detail}
              </Text>
            </View>
          </View>
        );
      })}
    </View>
  );
}

/** What support will ask for. */
export function TransferReference({ id }: { id: string | null | undefined }) {
  const { t } = useTranslation();
  if (!id) return null;
  return (
    <View style={styles.reference}>
      <Text variant="caption" color="secondary">
        {t('transfers.reference', 'Reference')}
      </Text>
      <Text variant="caption" color="primary" selectable>
        {id}
      </Text>
    </View>
  );
}

interface TransferProgressProps extends TransferOutcomeProps {
  /** In large figures, as the caller formatted it. */
  amount?: string;
  /** Under the amount: where it goes, or what arrives. */
  amountDetail?: string;
  events?: readonly TransferTimelineEvent[];
  /** Fees, networks and the like. No two labels alike. */
  details?: readonly TransferRowProps[];
  /** What support will ask for. */
  reference?: string;
  /** The steps are found under it with "-timeline" behind. */
  testID?: string;
}

/** The last screen of a transfer: how it went, or how it goes. */
export function TransferProgress({
  amount,
  amountDetail,
  events = [],
  details = [],
  reference,
  children,
  testID = 'transfer.progress',
  ...outcome
}: TransferProgressProps) {
  return (
    <TransferOutcome {...outcome} testID={testID}>
      {amount ? (
        <View style={styles.hero}>
          <AmountText align="center">{amount}</AmountText>
          {amountDetail ? (
            <Text variant="bodySmall" color="secondary" align="center">
              {amountDetail}
            </Text>
          ) : null}
        </View>
      ) : null}
      {events.length > 0 && <TransferTimeline events={events} testID={`${testID}-timeline`} />}
      <TransferRows rows={details} />
      <TransferReference id={reference} />
      {children}
    </TransferOutcome>
  );
}

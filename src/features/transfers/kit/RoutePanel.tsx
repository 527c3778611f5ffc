import type { ComponentRef, ReactNode, Ref } from 'react';
import { Pressable, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { spokenState } from '@/ui/controls/spokenState';
import { AssetBadge, type AssetDescription } from '@/ui/display/AssetBadge';
import { AmountCaret } from '@/ui/inputs/AmountCaret';
import { AnimatedAmountDisplay } from '@/ui/inputs/AnimatedAmountDisplay';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { EaseView } from '@/ui/motion/EaseView';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { usePressFeedback } from '@/ui/motion/pressFeedback';
import { Text } from '@/ui/text/Text';
import { withAlpha } from '@/ui/theme/withAlpha';

export type TransferEndpoint = 'source' | 'destination';

/** One end of a transfer, as its panel shows it. */
export interface TransferRoutePanel {
  label: string;
  /** As the caller formatted it. */
  displayAmount: string;
  /** In the quieter colour: nothing is entered yet, or it is only an estimate. */
  muted?: boolean;
  showCursor?: boolean;
  /** A short word on what was chosen here: the asset, the network. */
  meta?: ReactNode;
  /** What `meta` says, for screen readers: where it is a button, they hear that instead of it. */
  spokenChoice?: string;
  metaPlacement?: 'below' | 'amount-row';
  /** Chooses another source or destination. Without it there is only the amount to edit. */
  onPress?: () => void;
  pressableRef?: Ref<ComponentRef<typeof View>>;
  supportingText?: ReactNode;
  badge?: AssetDescription;
  /** In place of the control at the panel's end. */
  accessory?: ReactNode;
}

interface RoutePanelProps {
  endpoint: TransferEndpoint;
  panel: TransferRoutePanel;
  isFocused: boolean;
  onFocus: () => void;
  accentColor: string;
  isCompact: boolean;
  /** Under everything else. */
  children?: ReactNode;
}

const REACH = responsiveSize(8);

/** A press on the amount edits it; a press anywhere else chooses another end, where that can be chosen. */
export function RoutePanel({
  endpoint,
  panel,
  isFocused,
  onFocus,
  accentColor,
  isCompact,
  children,
}: RoutePanelProps) {
  const { t } = useTranslation();
  const press = usePressFeedback({ feedback: 'row', disabled: false });
  const { colors } = useUnistyles().theme;
  const { label, displayAmount, muted, meta, metaPlacement = 'below', onPress: onSelect, badge } = panel;
  const choice = { text: panel.spokenChoice };
  const isSource = endpoint === 'source';
  const select = onSelect ?? onFocus;
  const names = isSource
    ? {
        select: t('transfers.panel.selectSource', 'Select transfer source'),
        edit: t('transfers.panel.editSource', 'Edit source amount'),
        meta: t('transfers.panel.sourceAsset', 'Select source asset'),
      }
    : {
        select: t('transfers.panel.selectDestination', 'Select transfer destination'),
        edit: t('transfers.panel.editDestination', 'Edit destination amount'),
        meta: t('transfers.panel.destination', 'Select destination'),
      };
  const [fill, edge] = isFocused
    ? [withAlpha(accentColor, 0.06), withAlpha(accentColor, 0.16)]
    : [withAlpha(colors.text, 0.02), withAlpha(colors.text, 0.07)];
  // Where the panel as a whole chooses, the amount is a button of its own.
  const amountButton = onSelect
    ? {
        accessibilityRole: 'button' as const,
        accessibilityLabel: names.edit,
        ...spokenState(
          {},
          { text: displayAmount },
          { accessibilityRole: 'button', accessibilityLabel: names.edit },
        ),
      }
    : SILENT;
  const metaView = onSelect ? (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={names.meta}
      {...spokenState({}, choice, { accessibilityRole: 'button', accessibilityLabel: names.meta })}
      hitSlop={REACH}
      onPress={onSelect}
    >
      {meta}
    </Pressable>
  ) : (
    meta
  );

  return (
    <EaseView
      animate={{ backgroundColor: fill }}
      style={[styles.panel, isCompact && styles.compactPanel, { borderColor: edge }, press.style]}
      testID={`transfer.${endpoint}`}
    >
      <Pressable
        ref={panel.pressableRef}
        {...SILENT}
        {...press.handlers}
        onPress={select}
        style={styles.content}
      >
        {/* For screen readers and the keyboard. It lies under the rest: a button can't hold other buttons. */}
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={onSelect ? names.select : names.edit}
          {...spokenState({ selected: isFocused }, choice, {
            accessibilityRole: 'button',
            accessibilityLabel: onSelect ? names.select : names.edit,
          })}
          {...press.handlers}
          onPress={select}
          testID={`transfer.${endpoint}.panel`}
          style={styles.ground}
        />
        <View style={styles.texts}>
          <Text variant="caption" fontWeight="semiBold" color="secondary">
            {label}
          </Text>
          <View style={styles.amountLine}>
            <Pressable
              {...amountButton}
              hitSlop={REACH}
              onPress={onFocus}
              testID={`transfer.${endpoint}.amount`}
              style={styles.amount}
            >
              <AnimatedAmountDisplay
                amount={displayAmount}
                align="left"
                compact
                size="route"
                isTyped={isFocused}
                color={muted ? colors.secondaryText : colors.typography}
                caret={panel.showCursor ? <AmountCaret color={accentColor} /> : undefined}
              />
            </Pressable>
            {meta && metaPlacement === 'amount-row' ? metaView : null}
          </View>
          {isSource && <View style={[styles.rail, { backgroundColor: accentColor }]} />}
          {panel.supportingText ? <View>{panel.supportingText}</View> : null}
          {meta && metaPlacement === 'below' ? <View style={styles.meta}>{metaView}</View> : null}
        </View>
        {badge && <AssetBadge asset={badge} size={isSource ? 40 : 54} />}
        {panel.accessory ??
          (isSource && onSelect && (
            <MotionPressable
              accessibilityRole="button"
              accessibilityLabel={t('transfers.panel.change', 'Select source')}
              hitSlop={REACH}
              onPress={onSelect}
              testID="transfer.source.select"
              style={styles.select}
            >
              <NativeIcon name="swap-vertical" size={responsiveSize(20)} color={colors.typography} />
            </MotionPressable>
          ))}
      </Pressable>
      {children}
    </EaseView>
  );
}

/** For what answers a finger only. */
const SILENT = { accessible: false, tabIndex: -1 } as const;

const styles = StyleSheet.create((theme) => ({
  panel: {
    gap: theme.spacing.md,
    padding: theme.spacing.lg,
    borderWidth: 1,
    borderRadius: theme.layout.cardRadius,
    borderCurve: 'continuous',
  },
  compactPanel: { gap: theme.spacing.sm, paddingVertical: theme.spacing.md },
  content: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  texts: { flex: 1, minWidth: 0, gap: theme.spacing.xs },
  ground: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 },
  amountLine: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  amount: { flex: 1, minWidth: 0 },
  meta: { alignSelf: 'flex-start' },
  rail: { width: 32, height: 3, borderRadius: theme.radius.full },
  select: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.surface2,
  },
}));

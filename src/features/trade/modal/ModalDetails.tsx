import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { StaticSparkline } from '@/ui/charts/StaticSparkline';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useSpokenAlert } from '@/ui/feedback/spokenAlert';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text, type TextProps } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { textOfNode } from '@/ui/text/textOfNode';
import { ModalMedia } from './ModalMedia';
import type { InputActionInfoRow, InputActionMetric, InputActionNotice } from './modalConfig';
import { getTone, type ModalLayout, tint } from './modalRules';

/** What the modal tells about the trade: notices, metric tiles and rows. */

interface ModalNoticeProps {
  notice: InputActionNotice;
  layout: ModalLayout;
}

export function ModalNotice({ notice: { key, tone, icon, title, message }, layout }: ModalNoticeProps) {
  const { colors } = useUnistyles().theme;
  const look = getTone(tone);
  const color = colors[look.color];
  // Its figures change with the market: it is said once.
  const [said] = useState(() => [title, textOfNode(message)].filter(Boolean).join('. '));
  const alert = useSpokenAlert(tone === 'danger' ? said : undefined);
  return (
    <View
      {...alert}
      style={[
        styles.notice,
        layout.low && styles.lowNotice,
        { backgroundColor: tint(color, '14'), borderColor: tint(color, '24') },
      ]}
      testID={`input-action.notice.${key}`}
    >
      <NativeIcon name={icon ?? look.icon} size={responsiveSize(15)} color={color} />
      <View style={styles.grow}>
        <Words
          variant="caption"
          color={look.text}
          fontWeight="bold"
          numberOfLines={layout.stacked ? undefined : 1}
        >
          {title}
        </Words>
        <Words variant="caption" color={look.text}>
          {message}
        </Words>
      </View>
    </View>
  );
}

export function MetricTiles({ metrics }: { metrics: readonly InputActionMetric[] }) {
  return (
    <View style={[styles.card, styles.metrics]}>
      {metrics.map((metric, place) => (
        <View
          key={metric.key}
          style={[styles.metric, place > 0 && styles.laterMetric]}
          testID={`input-action.metric.${metric.key}`}
        >
          <View style={styles.grow}>
            <Text variant="caption" numberOfLines={1}>
              {metric.label}
            </Text>
            <Words
              variant="balanceBig"
              color={getTone(metric.tone).text}
              numberOfLines={1}
              adjustsFontSizeToFit
            >
              {metric.value}
            </Words>
            <Words variant="small" color="secondary">
              {metric.subtitle}
            </Words>
          </View>
          <MetricMedia metric={metric} />
        </View>
      ))}
    </View>
  );
}

function MetricMedia({ metric }: { metric: InputActionMetric }) {
  const { colors } = useUnistyles().theme;
  const color = metric.accentColor ?? colors[getTone(metric.tone).color];
  const hasImage = Boolean(metric.imageSource ?? metric.imageUri);
  if (!hasImage && metric.sparkline) return <Sparkline direction={metric.sparkline} color={color} />;
  if (!hasImage && !metric.icon) return null;
  return <ModalMedia media={metric} size={36} iconSize={17} color={color} background={tint(color, '14')} />;
}

const FALLING = [44, 36, 40, 26, 29, 20, 15, 8];
const RISING = [6, 24, 20, 36, 32, 46, 42, 50];

function Sparkline({ direction, color }: { direction: 'up' | 'down'; color: string }) {
  return (
    <StaticSparkline
      series={direction === 'down' ? FALLING : RISING}
      color={color}
      fillOpacity={0}
      strokeWidth={2.5}
      style={{ width: responsiveSize(90), height: responsiveSize(52) }}
    />
  );
}

interface InfoRowsProps {
  rows: readonly InputActionInfoRow[];
  layout: ModalLayout;
}

export function InfoRows({ rows, layout }: InfoRowsProps) {
  return (
    <View style={styles.card}>
      {rows.map((row, place) => (
        <InfoRow key={row.key} row={row} isLast={place === rows.length - 1} layout={layout} />
      ))}
    </View>
  );
}

interface InfoRowProps extends Pick<InfoRowsProps, 'layout'> {
  row: InputActionInfoRow;
  isLast: boolean;
}

function InfoRow({ row, isLast, layout: { low, stacked } }: InfoRowProps) {
  const { colors } = useUnistyles().theme;
  const { label, icon, onPress } = row;
  const tone = getTone(row.tone);
  const color = row.accentColor ?? colors[tone.color];
  const look = {
    style: [styles.row, low && styles.lowRow, !isLast && styles.parted],
    testID: `input-action.row.${row.key}`,
  };
  const texts = (
    <>
      <Text variant="caption" numberOfLines={stacked ? undefined : 2} style={!stacked && styles.label}>
        {label}
      </Text>
      <Words
        variant="caption"
        color={tone.text}
        fontWeight="semiBold"
        numberOfLines={stacked ? undefined : 1}
        style={!stacked && styles.value}
      >
        {row.value}
      </Words>
    </>
  );
  const content = (
    <>
      {icon ? (
        <ModalMedia media={{ icon }} size={26} iconSize={15} color={color} background={tint(color, '14')} />
      ) : null}
      {stacked ? <View style={styles.grow}>{texts}</View> : texts}
    </>
  );
  if (!onPress) return <View {...look}>{content}</View>;
  return (
    <MotionPressable
      {...look}
      feedback="row"
      accessibilityRole="button"
      accessibilityLabel={row.accessibilityLabel ?? label}
      onPress={onPress}
    >
      {content}
      <NativeIcon name="chevron-forward" size={responsiveSize(18)} color={colors.secondaryText} />
    </MotionPressable>
  );
}

/** A text or a number in this style; anything else as it is. */
function Words({ children, ...style }: Omit<TextProps, 'children'> & { children: ReactNode }) {
  if (children === '') return null;
  return typeof children === 'string' || typeof children === 'number' ? (
    <Text {...style}>{children}</Text>
  ) : (
    children
  );
}

const styles = StyleSheet.create(({ spacing, layout, semanticColors: { surface, separator } }) => ({
  grow: { flex: 1 },
  notice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderRadius: layout.fieldRadius,
    borderCurve: 'continuous',
    borderWidth: 1,
  },
  lowNotice: { paddingVertical: spacing.xs },
  card: {
    paddingHorizontal: layout.cardPadding,
    borderRadius: layout.fieldRadius,
    borderCurve: 'continuous',
    backgroundColor: surface.group,
  },
  metrics: { flexDirection: 'row', gap: spacing.md, paddingVertical: spacing.md },
  metric: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  laterMetric: { paddingLeft: spacing.md, borderLeftWidth: 1, borderColor: separator.subtle },
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, minHeight: responsiveSize(38) },
  lowRow: { minHeight: responsiveSize(32) },
  parted: { borderBottomWidth: 1, borderColor: separator.subtle },
  /** It gives way before an amount is cut short. */
  label: { flexGrow: 1, flexShrink: 1000, minWidth: 72 },
  value: { flexShrink: 1, ...tabularFigures },
}));

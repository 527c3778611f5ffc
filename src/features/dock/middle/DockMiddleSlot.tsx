import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { PnlText } from '@/features/positions/rows/PnlText';
import { RoundRing } from '@/frame/docks/countdown/RoundRing';
import type { GlobalDockValue } from '@/frame/docks/globalDock';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { withAlpha } from '@/ui/theme/withAlpha';
import { useComboColor } from '../combo/useComboColor';
import { DOCK_FONT_SCALE, DockText } from '../DockText';
import { useShownAmount } from '../useShownAmount';
import type { MiddleOf } from './dockSelectors';

type DockMiddleSlotProps = Pick<GlobalDockValue, 'middle' | 'onMiddlePress'> & {
  roundStartMs?: number | null;
  testID: string;
};

/** Between a dock's account and its cash. It is narrow, so it says what above and how much below. */
export function DockMiddleSlot({ middle, onMiddlePress, roundStartMs = null, testID }: DockMiddleSlotProps) {
  if (middle.kind === 'empty') return <View style={styles.slot} />;
  return (
    <DockMiddleButton onPress={onMiddlePress} testID={testID}>
      {middle.kind === 'positions' && <Positions {...middle} testID={testID} />}
      {middle.kind === 'live' && <LiveGame {...middle} />}
      {middle.kind === 'round' && <Round {...middle} startMs={roundStartMs} />}
      {middle.kind === 'combo' && <Combo {...middle} />}
    </DockMiddleButton>
  );
}

/** Screen readers name it by its texts. */
export function DockMiddleButton(props: { onPress?: () => void; testID: string; children: ReactNode }) {
  return <MotionPressable feedback="row" accessibilityRole="button" style={styles.slot} {...props} />;
}

function Positions({ count, pnl, pnlTone, testID }: MiddleOf<'positions'> & { testID: string }) {
  const { t } = useTranslation();
  const shownPnl = useShownAmount(pnl);
  return (
    <View style={styles.centredLines}>
      <DockText variant="small" color="secondary" testID={`${testID}.count`}>
        {t('dock.positions', {
          count,
          defaultValue_one: '{{count}} position',
          defaultValue_other: '{{count}} positions',
        })}
      </DockText>
      <PnlText tone={pnlTone} maxFontSizeMultiplier={DOCK_FONT_SCALE} testID={`${testID}.pnl`}>
        {shownPnl}
      </PnlText>
    </View>
  );
}

function LiveGame({ score, clock, price, move, moveTone }: MiddleOf<'live'>) {
  return (
    <>
      <View style={styles.halo}>
        <View style={styles.dot} />
      </View>
      <View style={styles.lines}>
        <DockText>{score}</DockText>
        <View style={styles.line}>
          {clock !== null && (
            <DockText variant="small" color="tertiary">
              {clock}
            </DockText>
          )}
          <PnlText variant="small" tone={moveTone} maxFontSizeMultiplier={DOCK_FONT_SCALE}>
            {move ? `${price} ${move}` : price}
          </PnlText>
        </View>
      </View>
    </>
  );
}

function Round({ title, endTimeMs, pnl, pnlTone, startMs }: MiddleOf<'round'> & { startMs: number | null }) {
  const { status, separator } = useUnistyles().theme.semanticColors;
  const shownPnl = useShownAmount(pnl);
  return (
    <>
      <RoundRing startMs={startMs} endMs={endTimeMs} color={status.live} track={separator.strong} />
      <View style={styles.lines}>
        <DockText variant="small" color="secondary">
          {title}
        </DockText>
        <PnlText tone={pnlTone} maxFontSizeMultiplier={DOCK_FONT_SCALE}>
          {shownPnl}
        </PnlText>
      </View>
    </>
  );
}

function Combo({ title, action, tone, warning }: MiddleOf<'combo'>) {
  const color = useComboColor(tone);
  return (
    <>
      <NativeIcon name={warning ? 'alert-circle' : 'layers'} size={responsiveSize(16)} color={color} />
      <View style={styles.lines}>
        <DockText variant="small" color="secondary">
          {title}
        </DockText>
        <DockText style={{ color }}>{action}</DockText>
      </View>
    </>
  );
}

const circle = (size: number) => ({
  width: responsiveSize(size),
  height: responsiveSize(size),
  borderRadius: responsiveSize(size / 2),
});

const styles = StyleSheet.create(({ spacing, semanticColors: { status } }) => ({
  slot: {
    flexGrow: 1,
    flexShrink: 1,
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: responsiveSize(6),
    paddingHorizontal: spacing.sm,
    overflow: 'hidden',
  },
  lines: { flexShrink: 1 },
  centredLines: { flexShrink: 1, alignItems: 'center' },
  line: { flexDirection: 'row', gap: spacing.xs },
  halo: {
    ...circle(16),
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: withAlpha(status.live, 0x38 / 0xff),
  },
  dot: { ...circle(8), backgroundColor: status.live },
}));

import { StatusBar } from 'expo-status-bar';
import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { spokenState } from '@/ui/controls/spokenState';
import { spokenSteps } from '@/ui/keyboard/spokenSteps';
import { useTranslation } from '@/ui/language';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { useAppSafeAreaInsets } from '@/ui/layout/safeArea';
import { Text } from '@/ui/text/Text';
import { getOnboardingColors, UndertowPalettes } from '@/ui/theme/onboardingColors';
import { isDarkTheme } from '@/ui/theme/theme';
import { StageHeader } from './StageHeader';
import { getHint, getQuestion, toPercent } from './stageTexts';
import { UndertowScene } from './UndertowScene';
import { UNDERTOW_DOCK_OVERLAP } from './undertowState';
import { type OnboardingStage, useOnboardingStage, type ViewMethod } from './useOnboardingStage';

interface OnboardingExperienceProps {
  /** Somebody has said what they think of the sample with this id. */
  onViewSet: (method: ViewMethod, market: string) => void;
  /** The ways in. */
  children: ReactNode;
}

/** A sample market as a body of liquid, with the ways into the app below it. */
export function OnboardingExperience({ onViewSet, children }: OnboardingExperienceProps) {
  const { theme } = useUnistyles();
  const { t } = useTranslation();
  const stage = useOnboardingStage(onViewSet);
  const { market, view, geometry } = stage;
  const { height } = useAppDimensions();
  const insets = useAppSafeAreaInsets();
  const palette = UndertowPalettes[market.topic];
  const { canvas, supporting } = getOnboardingColors(isDarkTheme(theme));
  return (
    <ScrollView
      style={{ backgroundColor: canvas }}
      contentContainerStyle={styles.page}
      bounces={false}
      overScrollMode="never"
      keyboardShouldPersistTaps="handled"
      testID="onboarding"
    >
      {/* The sky is dark in both themes. */}
      {stage.isInFront && <StatusBar style="light" />}
      <View
        style={[styles.stage, { backgroundColor: palette.skyTop }]}
        onLayout={({ nativeEvent: { layout } }) => {
          // A hidden page measures 0.
          if (layout.width > 0) stage.setSize({ width: layout.width, height: layout.height });
        }}
      >
        {geometry && (
          // Screen readers get the field instead.
          <View aria-hidden importantForAccessibility="no-hide-descendants" style={styles.scene}>
            <UndertowScene
              undertow={stage.undertow}
              geometry={geometry}
              gutter={theme.layout.pageGutter}
              market={market.probability}
              palette={palette}
              view={view}
              dragging={stage.dragging}
              still={stage.still}
            />
          </View>
        )}
        <StageHeader stage={stage} top={insets.top} />
        <Field stage={stage} isLarge={height >= LARGE_LAYOUT_HEIGHT} />
      </View>
      <View style={[styles.dock, { backgroundColor: canvas, paddingBottom: insets.bottom + 8 }]}>
        <Text variant="bodySmall" align="center" style={{ color: supporting }} testID="onboarding.hint">
          {getHint(view, market.probability, t)}
        </Text>
        <View style={styles.actions}>{children}</View>
      </View>
    </ScrollView>
  );
}

const LARGE_LAYOUT_HEIGHT = 900;

/** Where fingers drag the liquid, and what keyboards and screen readers get in its place. */
function Field({ stage, isLarge }: { stage: OnboardingStage; isLarge: boolean }) {
  const { t } = useTranslation();
  const { market, view, undertow } = stage;
  const percent = toPercent(view ?? market.probability);
  const text =
    view === null
      ? t('wallet.entry.undertow.marketTag', 'Market {{value}}%', { value: percent })
      : t('wallet.entry.undertow.youTag', 'You {{value}}%', { value: percent });
  const value = { min: 0, max: 100, now: percent, text };
  return (
    <View
      onLayout={({ nativeEvent: { layout } }) => stage.setFieldY(layout.y)}
      style={[styles.field, isLarge && styles.largeField]}
    >
      <GestureDetector gesture={undertow.gesture}>
        <View
          {...spokenSteps(stage.adjust, stage.showNext)}
          {...spokenState({}, value)}
          accessibilityRole="adjustable"
          accessibilityLabel={getQuestion(market.id, t)}
          accessibilityHint={t('wallet.entry.undertow.fieldHint', 'Activate for another question')}
          accessibilityValue={value}
          style={styles.touch}
          testID="onboarding.field"
        />
      </GestureDetector>
    </View>
  );
}

const fill = { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 } as const;

const styles = StyleSheet.create((theme) => ({
  page: { flexGrow: 1 },
  stage: { flexGrow: 1, overflow: 'hidden' },
  scene: { ...fill, pointerEvents: 'none' },
  field: { flexGrow: 1, minHeight: 220 },
  touch: { flexGrow: 1, outlineOffset: -4 },
  largeField: { minHeight: 360 },
  dock: {
    marginTop: -UNDERTOW_DOCK_OVERLAP,
    borderTopLeftRadius: UNDERTOW_DOCK_OVERLAP,
    borderTopRightRadius: UNDERTOW_DOCK_OVERLAP,
    paddingTop: 18,
    paddingHorizontal: theme.layout.pageGutter,
    gap: 10,
  },
  actions: { width: '100%', maxWidth: 520, alignSelf: 'center', gap: 4 },
}));

import { type ReactNode, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { leaveLab } from '@/features/developer/menu/leaveLab';
import { Header } from '@/frame/headers/Header';
import { Button } from '@/ui/controls/Button';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { Text } from '@/ui/text/Text';
import { Loading } from '../start/Loading';
import { NuvraApertureLoader } from '../start/NuvraApertureLoader';

const SIZES = [52, 68, 84] as const;
const SPEEDS = [0.75, 1, 1.25] as const;
/** Milliseconds for one closing and opening at the speed 1. */
const PERIOD = 1600;
/** The app's own ground and colour follow the theme. On the others the loader needs one that can be seen. */
const GROUNDS: readonly { label: string; background?: string; color?: string }[] = [
  { label: 'App' },
  { label: 'Black', background: '#000000', color: '#FFFFFF' },
  { label: 'Light', background: '#F8FAF4', color: '#000000' },
];

/** The loading animation on any ground, in its sizes and speeds. */
export function LoadingPreviewScreen() {
  const { colors } = useUnistyles().theme;
  const [ground, setGround] = useState(GROUNDS[0]);
  const [size, setSize] = useState<number>(SIZES[1]);
  const [speed, setSpeed] = useState<number>(SPEEDS[1]);
  const [isBusy, setBusy] = useState(true);
  const [starts, setStarts] = useState(1);
  const [isWhole, setWhole] = useState(false);
  const period = Math.round(PERIOD / speed);
  return (
    <ScreenWrapper testID="developer.loading">
      <Header title="Loading Preview" onBackPress={leaveLab} />
      <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={styles.page}>
        <View style={[styles.stage, { backgroundColor: ground?.background ?? colors.background }]}>
          {isWhole ? (
            <View style={styles.screen}>
              <Loading />
            </View>
          ) : (
            <NuvraApertureLoader
              key={starts}
              size={responsiveSize(size)}
              period={period}
              isBusy={isBusy}
              color={ground?.color}
              testID="developer.loading.loader"
            />
          )}
        </View>
        <ControlGroup label="Shown">
          <Choice label="Loader" isChosen={!isWhole} onPress={() => setWhole(false)} />
          <Choice label="Whole screen" isChosen={isWhole} onPress={() => setWhole(true)} />
        </ControlGroup>
        <ControlGroup label="Background">
          {GROUNDS.map((one) => (
            <Choice
              key={one.label}
              label={one.label}
              isChosen={one === ground}
              onPress={() => setGround(one)}
            />
          ))}
        </ControlGroup>
        <ControlGroup label="Size">
          {SIZES.map((one) => (
            <Choice key={one} label={String(one)} isChosen={one === size} onPress={() => setSize(one)} />
          ))}
        </ControlGroup>
        <ControlGroup label="Speed">
          {SPEEDS.map((one) => (
            <Choice key={one} label={`${one}×`} isChosen={one === speed} onPress={() => setSpeed(one)} />
          ))}
        </ControlGroup>
        <ControlGroup label="Animation">
          <Button
            variant="secondary"
            size="small"
            onPress={() => setBusy(!isBusy)}
            testID="developer.loading.busy"
          >
            {isBusy ? 'Stop' : 'Run'}
          </Button>
          <Button
            variant="secondary"
            size="small"
            onPress={() => setStarts(starts + 1)}
            testID="developer.loading.restart"
          >
            Start again
          </Button>
        </ControlGroup>
        <View style={styles.wrap}>
          <InfoPill label="Size" value={`${size} pt`} />
          <InfoPill label="Period" value={`${period} ms`} />
          <InfoPill label="State" value={isBusy ? 'Busy' : 'Still'} />
          <InfoPill label="Starts" value={String(starts)} />
        </View>
      </ScrollView>
    </ScreenWrapper>
  );
}

function ControlGroup({ label, children }: { label: string; children: ReactNode }) {
  return (
    <View style={styles.group}>
      <Text variant="caption" fontWeight="semiBold" color="secondary">
        {label}
      </Text>
      <View style={styles.wrap}>{children}</View>
    </View>
  );
}

interface ChoiceProps {
  label: string;
  isChosen: boolean;
  onPress: () => void;
}

function Choice({ label, isChosen, onPress }: ChoiceProps) {
  return (
    <Button
      variant={isChosen ? 'softPrimary' : 'secondary'}
      size="small"
      accessibilityRole="radio"
      accessibilityState={{ checked: isChosen }}
      onPress={onPress}
      testID={`developer.loading.${label}`}
    >
      {label}
    </Button>
  );
}

function InfoPill({ label, value }: { label: string; value: string }) {
  return (
    <View style={styles.pill}>
      <Text variant="caption" color="secondary">
        {label}
      </Text>
      <Text variant="bodySmall" fontWeight="bold">
        {value}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: {
    gap: theme.spacing.lg,
    paddingHorizontal: theme.layout.pageGutter,
    paddingBottom: theme.spacing.xxxl,
  },
  stage: {
    height: responsiveSize(360),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.layout.cardRadius,
    borderWidth: theme.border.width,
    borderColor: theme.border.color,
    overflow: 'hidden',
  },
  screen: { width: '100%', height: '100%' },
  group: { gap: theme.spacing.sm },
  wrap: { flexDirection: 'row', flexWrap: 'wrap', gap: theme.spacing.sm },
  pill: {
    minWidth: responsiveSize(96),
    paddingHorizontal: theme.spacing.md,
    paddingVertical: theme.spacing.sm,
    borderRadius: theme.radius.lg,
    borderWidth: theme.border.width,
    borderColor: theme.border.color,
  },
}));

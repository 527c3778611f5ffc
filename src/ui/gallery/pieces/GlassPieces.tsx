import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { GlassIconButton } from '@/ui/controls/glass/GlassIconButton';
import { GlassGroup, GlassSurface } from '@/ui/controls/glass/GlassSurface';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Text } from '@/ui/text/Text';
import { Specimen } from '../Specimen';

const press = () => undefined;

export function GlassPieces() {
  const { colors } = useUnistyles().theme;
  return (
    <>
      <Specimen name="Icon buttons: idle, active, count, many, dot, busy, disabled">
        <GlassGroup spacing={8} style={styles.group}>
          <GlassIconButton icon="search" accessibilityLabel="Search" onPress={press} />
          <GlassIconButton icon="bookmark" accessibilityLabel="Saved" active onPress={press} />
          <GlassIconButton icon="notifications" accessibilityLabel="3 new" badgeLabel={3} onPress={press} />
          <GlassIconButton icon="mail" accessibilityLabel="12 new" badgeLabel={12} onPress={press} />
          <GlassIconButton icon="people" accessibilityLabel="News" badgeDot onPress={press} />
          <GlassIconButton icon="refresh" accessibilityLabel="Refreshing" loading onPress={press} />
          <GlassIconButton icon="share-outline" accessibilityLabel="Share" disabled onPress={press} />
        </GlassGroup>
      </Specimen>
      <Specimen name="Surface">
        <GlassSurface style={styles.surface}>
          <NativeIcon name="sparkles" size={20} color={colors.typography} />
          <View style={styles.text}>
            <Text variant="bodySmall">Frosted where the platform can, solid where it cannot.</Text>
          </View>
        </GlassSurface>
      </Specimen>
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  group: { flexDirection: 'row', flexWrap: 'wrap', gap: theme.spacing.sm },
  surface: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    padding: theme.spacing.lg,
    borderRadius: theme.layout.cardRadius,
    borderWidth: 1,
    borderColor: theme.colors.glassBorder,
  },
  text: { flex: 1 },
}));

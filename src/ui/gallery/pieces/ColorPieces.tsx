import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Text } from '@/ui/text/Text';
import { Specimen } from '../Specimen';

export function ColorPieces() {
  const { semanticColors } = useUnistyles().theme;
  return (
    <>
      {Object.entries(semanticColors).map(([group, colors]) => (
        <Specimen key={group} name={group} inline>
          {Object.entries(colors).map(([name, color]) => (
            <View key={name} style={styles.swatch}>
              <View style={[styles.patch, { backgroundColor: color }]} />
              <Text variant="small" color="secondary">
                {name}
              </Text>
            </View>
          ))}
        </Specimen>
      ))}
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  swatch: { width: 58, gap: theme.spacing.xs },
  patch: {
    height: 40,
    borderRadius: theme.radius.md,
    borderWidth: 1,
    borderColor: theme.colors.border,
  },
}));

import type { ReactNode } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Text } from '@/ui/text/Text';

/** Covers a checkout page while there is nothing to do on it. */
export function CheckoutProgress({ text, children }: { text: string; children?: ReactNode }) {
  const { theme } = useUnistyles();
  return (
    <View style={styles.cover} role="status" aria-busy testID="ramp.checkout.progress">
      <ActivityIndicator size="large" color={theme.colors.primary} />
      <Text variant="bodySmall" color="secondary" align="center">
        {text}
      </Text>
      {children}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  cover: {
    position: 'absolute',
    inset: 0,
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.spacing.lg,
    padding: theme.spacing.xl,
    backgroundColor: theme.colors.container,
  },
}));

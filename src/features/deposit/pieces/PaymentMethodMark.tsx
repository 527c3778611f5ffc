import type { StyleProp, ViewStyle } from 'react-native';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';

export type PaymentMark = 'apple_pay' | 'google_pay';

/** Says by its mark which wallet of the phone a row pays with. */
export function PaymentMethodMark({ kind, style }: { kind: PaymentMark; style?: StyleProp<ViewStyle> }) {
  const { colors } = useUnistyles().theme;
  const isApple = kind === 'apple_pay';
  return (
    <View
      accessible
      accessibilityRole="image"
      accessibilityLabel={isApple ? 'Apple Pay' : 'Google Pay'}
      style={[styles.mark, style]}
    >
      <NativeIcon
        name={isApple ? 'logo-apple' : 'logo-google'}
        size={responsiveSize(12)}
        color={colors.typography}
      />
      {/* Part of the mark, so it keeps the mark's size. */}
      <Text variant="small" fontWeight="semiBold" allowFontScaling={false} aria-hidden>
        {'Pay'}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  mark: {
    width: responsiveSize(38),
    height: responsiveSize(24),
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: responsiveSize(2),
    pointerEvents: 'none',
  },
});

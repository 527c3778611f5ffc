import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';

interface SurpriseBonusHeaderProps {
  hasBonus: boolean;
  timeUntilExpiry?: string;
}

export function SurpriseBonusHeader({ hasBonus, timeUntilExpiry }: SurpriseBonusHeaderProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.row} testID="surprise-bonus.header">
      <View style={styles.badge}>
        <NativeIcon name="star" size={20} color={colors.primary} />
      </View>
      <View style={styles.copy}>
        <Text variant="body" fontWeight="bold">
          {t('you.surpriseBonus.title', 'Surprise bonus')}
        </Text>
        <Text variant="caption" style={styles.subtitle}>
          {hasBonus && timeUntilExpiry
            ? t('you.surpriseBonus.expiresIn', 'Expires in {{time}}', { time: timeUntilExpiry })
            : t('you.surpriseBonus.checkDaily', 'A new spin every day')}
        </Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    padding: theme.spacing.lg,
    borderRadius: theme.radius.lg,
    backgroundColor: theme.colors.surface2,
  },
  badge: {
    width: 32,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: 'rgba(255,255,255,0.2)',
  },
  copy: { flex: 1, minWidth: 0 },
  subtitle: { color: theme.colors.typography, opacity: 0.8 },
}));

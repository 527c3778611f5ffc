import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { openLink } from '@/platform/links';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { type CommunityLink, communityLinks } from '../settingsMenu';

/** Where the product's people meet elsewhere. */
export function CommunityLinks() {
  const { t } = useTranslation();
  return (
    <View style={styles.row}>
      {communityLinks.map((link) => (
        <MotionPressable
          key={link.name}
          accessibilityRole="link"
          accessibilityLabel={t('settings.community.open', 'Nuvra on {{network}}', { network: link.name })}
          onPress={() => void openLink(link.url)}
          testID={`settings.community.${link.name}`}
          style={[styles.button, link.gradient.length > 0 && { backgroundColor: link.gradient[0] }]}
        >
          <NetworkIcon icon={link.icon} isOnColor={link.gradient.length > 0} />
        </MotionPressable>
      ))}
    </View>
  );
}

function NetworkIcon({ icon: Icon, isOnColor }: { icon: CommunityLink['icon']; isOnColor: boolean }) {
  const { colors, sizes } = useUnistyles().theme;
  const color = isOnColor ? colors.white : colors.typography;
  if (typeof Icon === 'string') return <NativeIcon name={Icon} size={sizes.iconMd} color={color} />;
  return <Icon size={sizes.iconMd} color={color} />;
}

const styles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', justifyContent: 'center', gap: theme.spacing.lg },
  button: {
    width: theme.sizes.containerLg,
    height: theme.sizes.containerLg,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: theme.border.width,
    borderColor: theme.border.color,
    borderRadius: theme.radius.full,
  },
}));

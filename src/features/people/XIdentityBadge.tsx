import { Pressable, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { X_WEB_URL } from '@/core/sdk/environment';
import { openLink } from '@/platform/links';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';

interface XIconProps {
  size?: number;
  color?: string;
}

export function XIcon({ size = 24, color = 'black' }: XIconProps) {
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24" aria-hidden>
      <Path
        fill={color}
        d="M18.244 2.25h3.308l-7.227 8.26 8.502 11.24H16.17l-5.214-6.817L4.99 21.75H1.68l7.73-8.835L1.254 2.25H8.08l4.713 6.231zm-1.161 17.52h1.833L7.084 4.126H5.117z"
      />
    </Svg>
  );
}

interface XIdentityBadgeProps {
  /** With or without the "@". */
  username?: string;
  /** Opens the person's page on X. */
  interactive?: boolean;
  showHandle?: boolean;
  /** Stands before the handle. */
  prefix?: string;
  testID?: string;
}

/** Somebody's linked name on X. Nothing for what can't be one: it becomes part of an address. */
export function XIdentityBadge({
  username = '',
  interactive = false,
  showHandle = true,
  prefix,
  testID,
}: XIdentityBadgeProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const handle = username.trim().replace(/^@+/, '');
  if (!/^\w{1,15}$/.test(handle)) return null;

  const content = (
    <>
      <View style={styles.tile}>
        <XIcon size={11} color={colors.typography} />
      </View>
      {showHandle && (
        <Text
          variant="caption"
          fontWeight="semiBold"
          color="secondary"
          numberOfLines={1}
          style={styles.handle}
        >
          {`${prefix ? `${prefix} · ` : ''}@${handle}`}
        </Text>
      )}
    </>
  );
  if (!interactive) {
    return (
      <View accessible accessibilityLabel={`X @${handle}`} testID={testID} style={styles.badge}>
        {content}
      </View>
    );
  }
  return (
    <Pressable
      accessibilityRole="link"
      accessibilityLabel={t('social.profile.openOnX', 'Open @{{handle}} on X', { handle })}
      hitSlop={10}
      onPress={() => void openLink(`${X_WEB_URL}/${handle}`)}
      testID={testID}
      style={({ pressed }) => [styles.badge, pressed && styles.pressed]}
    >
      {content}
    </Pressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  badge: {
    minWidth: 24,
    minHeight: 24,
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.xs,
  },
  pressed: { opacity: 0.62 },
  tile: {
    width: 22,
    height: 22,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.xs,
    borderWidth: 1,
    borderColor: theme.colors.border,
  },
  handle: { flexShrink: 1 },
}));

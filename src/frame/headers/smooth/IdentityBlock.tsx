import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { type IconFamily, NativeIcon } from '@/ui/controls/NativeIcon';
import { Avatar } from '@/ui/display/Avatar';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { IDENTITY_RADIUS, smoothScreenHeaderStyles as styles } from './smoothScreenHeaderStyles';
import { TitleCluster } from './TitleCluster';

export interface HeaderIdentity {
  title?: ReactNode;
  subtitle?: ReactNode;
  /** Takes the place of the picture and the initials. */
  avatar?: ReactNode;
  avatarUri?: string;
  initials?: string;
  /** The glyph of the tile that stands where there is none of the three. */
  avatarIcon?: string;
  avatarSf?: string;
  avatarFamily?: IconFamily;
  avatarSize?: number;
  accessory?: ReactNode;
  onPress?: () => void;
  accessibilityLabel?: string;
  testID?: string;
}

/** Whose screen this is: a picture and a name. */
export function IdentityBlock({ identity, testID }: { identity: HeaderIdentity; testID?: string }) {
  const { title, subtitle, avatar, accessory, onPress, accessibilityLabel } = identity;
  const frame = { style: styles.identity, testID: identity.testID ?? (testID && `${testID}.identity`) };
  const content = (
    <>
      {avatar ?? <IdentityAvatar {...identity} />}
      <TitleCluster title={title} subtitle={subtitle} />
      {accessory}
    </>
  );
  if (!onPress) return <View {...frame}>{content}</View>;
  return (
    <MotionPressable
      {...frame}
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      hitSlop={6}
      onPress={() => onPress()}
    >
      {content}
    </MotionPressable>
  );
}

function IdentityAvatar({
  avatarUri,
  initials,
  avatarIcon = 'wallet-outline',
  avatarSf = 'wallet.pass',
  avatarFamily,
  avatarSize = 36,
}: HeaderIdentity) {
  const { colors } = useUnistyles().theme;
  const size = responsiveSize(avatarSize);
  if (avatarUri || initials) {
    return (
      <Avatar
        source={avatarUri}
        initials={initials}
        size={size}
        shape="rounded"
        borderRadius={IDENTITY_RADIUS}
        borderColor="transparent"
      />
    );
  }
  return (
    <View style={[styles.identityTile, { width: size, height: size }]}>
      <NativeIcon
        name={avatarIcon}
        sf={avatarSf}
        family={avatarFamily}
        size={responsiveSize(18)}
        color={colors.typography}
      />
    </View>
  );
}

import { Alert } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import type { SocialProfile } from '@/core/social/records/postRecords';
import { GlassIconButton } from '@/ui/controls/glass/GlassIconButton';
import { useTranslation } from '@/ui/language';
import { getProfileActions } from './profileActions';

/** What else can be done with a profile, in the system's own alert. */
export function ProfileMenu({ profile }: { profile: SocialProfile }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const title = t('social.profile.actionsTitle', 'Profile options');
  const open = () =>
    Alert.alert(
      title,
      undefined,
      [
        ...getProfileActions(profile, t).map((action) => ({
          text: action.title,
          style: action.isDestructive ? ('destructive' as const) : ('default' as const),
          onPress: action.run,
        })),
        { text: t('social.common.cancel', 'Cancel'), style: 'cancel' },
      ],
      { cancelable: true },
    );
  return (
    <GlassIconButton
      icon="ellipsis-horizontal"
      sf="ellipsis"
      size={38}
      iconColor={colors.typography}
      accessibilityLabel={title}
      onPress={open}
      testID="social.profile.actions"
    />
  );
}

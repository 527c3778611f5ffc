import { Link, Stack } from 'expo-router';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { goBack } from '@/frame/goBack';
import { SmoothScreenHeader } from '@/frame/headers/smooth/SmoothScreenHeader';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { Text } from '@/ui/text/Text';

/** For an address that no screen has. */
export function NotFoundScreen() {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  const title = t('notFound.title', 'Page not found');
  return (
    <ScreenWrapper testID="notFound">
      <Stack.Screen options={{ title }} />
      <SmoothScreenHeader mode="detail" title={title} backButton={{ onPress: () => goBack() }} />
      <View style={styles.body}>
        <NativeIcon name="compass-outline" size={sizes.containerXl} color={colors.tertiaryText} />
        <Text variant="body" color="secondary" align="center">
          {t('notFound.message', 'There is nothing at this address. The link may be old or mistyped.')}
        </Text>
        <Link href="/" replace testID="notFound.home" style={LINK}>
          <Text variant="link" underline>
            {t('notFound.goHome', 'Go to the home screen')}
          </Text>
        </Link>
      </View>
    </ScreenWrapper>
  );
}

const LINK = { padding: 12 };

const styles = StyleSheet.create((theme) => ({
  body: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.spacing.lg,
    paddingHorizontal: theme.spacing.xxxl,
    paddingBottom: theme.sizes.headerHeight,
  },
}));

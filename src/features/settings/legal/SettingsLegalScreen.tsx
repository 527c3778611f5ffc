import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { env } from '@/core/sdk/environment';
import { openLink } from '@/platform/links';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Text } from '@/ui/text/Text';
import { MenuGroup } from '../kit/MenuGroup';
import { MenuRow } from '../kit/MenuRow';
import { SettingsPage } from '../kit/SettingsPage';

/** The way to the legal pages, which are in English, as this one is. */
export function SettingsLegalScreen() {
  const { colors, sizes } = useUnistyles().theme;
  return (
    <SettingsPage title="Terms & Privacy" contentContainerStyle={styles.content} testID="settings.legal">
      <View style={styles.intro}>
        <View style={styles.well}>
          <NativeIcon
            name="file-document-outline"
            family="MaterialCommunityIcons"
            size={sizes.iconXl}
            color={colors.primary}
          />
        </View>
        <Text variant="body" color="secondary" align="center">
          Review Nuvra terms, privacy, and legal policies.
        </Text>
      </View>
      <MenuGroup>
        <MenuRow
          label="Terms of Service"
          icon="file-document-outline"
          showDivider
          onPress={() => void openLink(`${env.WEB_DOMAIN}/terms`)}
          testID="settings.legal.terms"
        />
        <MenuRow
          label="Privacy Policy"
          icon="shield-account-outline"
          onPress={() => void openLink(`${env.WEB_DOMAIN}/privacy`)}
          testID="settings.legal.privacy"
        />
      </MenuGroup>
    </SettingsPage>
  );
}

const styles = StyleSheet.create((theme) => ({
  content: { gap: theme.spacing.xxl, paddingTop: theme.spacing.xxl },
  intro: { alignItems: 'center', gap: theme.spacing.lg },
  well: {
    width: theme.sizes.containerXl,
    height: theme.sizes.containerXl,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.primarySoft,
  },
}));

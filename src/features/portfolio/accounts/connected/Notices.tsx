import { useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { Text } from '@/ui/text/Text';
import { InlineNotice } from './InlineNotice';

interface NoticesProps {
  success: string | null;
  error: string | null;
  /** The accounts or the wallets could not be loaded. */
  hasFailed: boolean;
  onDismiss: () => void;
  onRetry: () => void;
}

/** What has just happened to the accounts, and what went wrong. */
export function Notices({ success, error, hasFailed, onDismiss, onRetry }: NoticesProps) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  return (
    <>
      {success !== null && (
        <InlineNotice
          onPress={onDismiss}
          accessibilityLabel={t('connectedAccounts.dismiss', 'Dismiss message')}
          testID="connectedAccounts.success"
        >
          <NativeIcon name="checkmark-circle" size={sizes.iconMd} color={colors.up} />
          <Text variant="bodySmall" style={filling}>
            {success}
          </Text>
        </InlineNotice>
      )}
      {hasFailed ? (
        <MissingWallets onRetry={onRetry} testID="connectedAccounts.unavailable" />
      ) : (
        error !== null && (
          <InlineNotice accessibilityLabel={error} testID="connectedAccounts.error">
            <Warning />
            <Text variant="bodySmall" style={filling}>
              {error}
            </Text>
          </InlineNotice>
        )
      )}
    </>
  );
}

/** Some accounts or wallets are missing here. */
export function MissingWallets({ onRetry, testID }: { onRetry: () => void; testID: string }) {
  const { t } = useTranslation();
  return (
    <RetryNotice
      message={t(
        'connectedAccounts.unavailable',
        'Linked wallets could not load. Your Nuvra portfolio is unchanged.',
      )}
      onRetry={onRetry}
      testID={testID}
    />
  );
}

function Warning() {
  const { colors, sizes } = useUnistyles().theme;
  return <NativeIcon name="warning-outline" size={sizes.iconMd} color={colors.warning} />;
}

const filling = { flex: 1 } as const;

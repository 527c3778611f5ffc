import { type ReactNode, useRef } from 'react';
import { ActivityIndicator, ScrollView, type ScrollViewInstance, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { InlineSheet, type InlineSheetProps } from '@/frame/sheets/InlineSheet';
import { useTranslation } from '@/ui/language';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { SheetHeader } from '@/ui/sheets/SheetHeader';
import { Text } from '@/ui/text/Text';

interface ReferralSheetProps extends Pick<InlineSheetProps, 'name' | 'title' | 'open' | 'onClose'> {
  /** For long lists. */
  isTall?: boolean;
  children: ReactNode;
}

/** The frame of the sheets that the referral controls open. */
export function ReferralSheet({ name, title, open, onClose, isTall = false, children }: ReferralSheetProps) {
  const scrollable = useRef<ScrollViewInstance>(null);
  return (
    <InlineSheet
      name={`referrals-${name}`}
      title={title}
      detents={isTall ? [0.9] : ['auto']}
      open={open}
      onClose={onClose}
      scrollRef={scrollable}
    >
      <SheetHeader title={title} onClose={onClose} testID={`referrals.${name}.header`} />
      <ScrollView
        ref={scrollable}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.page}
        testID={`referrals.${name}`}
      >
        {children}
      </ScrollView>
    </InlineSheet>
  );
}

export function SheetSection({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View>
      <Text variant="bodySmall" fontWeight="bold" accessibilityRole="header" style={styles.heading}>
        {title}
      </Text>
      {children}
    </View>
  );
}

interface LoadedProps<Data> {
  query: { data: Data | undefined; isError: boolean; refetch: () => unknown };
  children: (data: Data) => ReactNode;
}

/** What a query has brought; until then that it is on its way, or failed. */
export function Loaded<Data>({ query: { data, isError, refetch }, children }: LoadedProps<Data>) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  if (data !== undefined) return children(data);
  if (!isError) return <ActivityIndicator color={colors.secondaryText} style={LOADING} />;
  return (
    <RetryNotice
      message={t('creator.referrals.notLoaded', 'This couldn’t be loaded.')}
      onRetry={() => void refetch()}
      retry={{ testID: 'referrals.retry' }}
    />
  );
}

const LOADING = { padding: 24 };

const styles = StyleSheet.create((theme) => ({
  page: {
    gap: theme.spacing.lg,
    paddingTop: theme.spacing.lg,
    paddingHorizontal: theme.layout.pageGutter,
    paddingBottom: theme.spacing.xxl,
  },
  heading: { marginBottom: theme.spacing.sm },
}));

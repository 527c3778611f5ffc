import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import {
  describePredictionExecution,
  type PredictionExecutionStatus,
} from '@/core/trading/notices/executionStatus';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Surface } from '@/ui/display/Surface';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { lookOf } from './statusLooks';

interface PredictionExecutionNoticeProps {
  status: PredictionExecutionStatus;
  title?: string;
  /** An empty text or null shows none; without it, the status's own is shown. */
  detail?: string | null;
  /** Below the heading: what the person can do. */
  children?: ReactNode;
  testID?: string;
}

/** A panel for a trade whose result is still being followed. */
export function PredictionExecutionNotice({
  status,
  title,
  detail,
  children,
  testID,
}: PredictionExecutionNoticeProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const usual = describePredictionExecution(t)[status];
  const shownDetail = detail === undefined ? usual.detail : detail;
  const { tone, noticeIcon } = lookOf(status);
  const color = colors[tone ?? 'secondaryText'];
  return (
    <Surface padding="standard" testID={testID} style={styles.panel}>
      <View aria-live="polite" style={styles.heading}>
        <NativeIcon name={noticeIcon} size={24} color={color} />
        <View style={styles.texts}>
          <Text variant="body" fontWeight="bold" style={{ color }}>
            {title ?? usual.title}
          </Text>
          {shownDetail ? (
            <Text variant="caption" color="secondary">
              {shownDetail}
            </Text>
          ) : null}
        </View>
      </View>
      {children}
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  panel: { gap: theme.spacing.md },
  heading: { flexDirection: 'row', alignItems: 'flex-start', gap: theme.spacing.sm },
  texts: { flex: 1, gap: theme.spacing.xs },
}));

import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useSpokenAlert } from '@/ui/feedback/spokenAlert';
import { Text, type TextVariant } from '@/ui/text/Text';
import { transferStyles as styles } from './transferStyles';

export interface TransferOutcomeProps {
  /** Of the whole transfer: "done", "failed", or any other word while it is on its way. */
  state: string;
  title: string;
  titleVariant?: TextVariant;
  description?: string;
  /** Stands over the actions. */
  children?: ReactNode;
  /** The buttons. They stay in sight, however much there is to read above. */
  actions?: ReactNode;
  testID?: string;
  /** In a sheet: its `scrollRef`. */
  scrollRef?: (scrollable: object | null) => void;
}

/** The frame of a last screen, after money was sent. */
export function TransferOutcome({
  state,
  title,
  titleVariant = 'heading',
  description,
  children,
  actions,
  testID,
  scrollRef,
}: TransferOutcomeProps) {
  const { colors } = useUnistyles().theme;
  const marks = new Map([
    ['done', { icon: 'checkmark', color: colors.success }],
    ['failed', { icon: 'alert-circle-outline', color: colors.error }],
  ]);
  const { icon, color } = marks.get(state) ?? { icon: 'time-outline', color: colors.typography };
  const alert = useSpokenAlert([title, description].filter(Boolean).join('. '), state === 'failed');
  return (
    <View style={styles.status} testID={testID}>
      <ScrollView
        ref={scrollRef}
        showsVerticalScrollIndicator={false}
        contentContainerStyle={styles.statusContent}
      >
        <View style={styles.statusIcon}>
          <NativeIcon name={icon} size={28} color={color} />
        </View>
        <View {...alert}>
          <Text variant={titleVariant} accessibilityRole="header">
            {title}
          </Text>
          {description ? (
            <Text variant="bodySmall" color="secondary" style={styles.description}>
              {description}
            </Text>
          ) : null}
        </View>
        {children}
      </ScrollView>
      {actions ? <View style={styles.statusActions}>{actions}</View> : null}
    </View>
  );
}

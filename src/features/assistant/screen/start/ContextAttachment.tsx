import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { AssistantContextItem } from '@/core/predictions/assistant/assistantProtocol';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { sayContext } from '../attachedContext';

interface ContextAttachmentProps {
  context: AssistantContextItem;
  onRemove: () => void;
}

/** What the next question will be about. */
export function ContextAttachment({ context, onRemove }: ContextAttachmentProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.pill} testID="ask-nuvra.context">
      <NativeIcon sf="scope" name="locate-outline" size={18} color={colors.primary} />
      <View style={styles.texts}>
        <Text variant="small" color="secondary" transform="uppercase" letterSpacing={0.8}>
          {t('assistant.context.caption', 'Attached Nuvra context')}
        </Text>
        <Text variant="bodySmall" fontWeight="semiBold" color="primary" numberOfLines={1}>
          {sayContext(context, t)}
        </Text>
      </View>
      <MotionPressable
        accessibilityRole="button"
        accessibilityLabel={t('assistant.context.remove', 'Remove attached context')}
        onPress={onRemove}
        style={styles.remove}
        testID="ask-nuvra.context.remove"
      >
        <NativeIcon sf="xmark" name="close" size={16} color={colors.secondaryText} />
      </MotionPressable>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    paddingLeft: theme.spacing.lg,
    borderRadius: theme.layout.fieldRadius,
    backgroundColor: theme.semanticColors.surface.selected,
  },
  texts: { flex: 1, minWidth: 0 },
  remove: { width: 44, height: 48, alignItems: 'center', justifyContent: 'center' },
}));

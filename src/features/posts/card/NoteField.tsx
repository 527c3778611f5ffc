import { TextInput, type TextInputProps } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { getFontFamily } from '@/ui/text/typography';
import { MOST_NOTE_CHARACTERS } from './postTexts';

interface NoteFieldProps extends Omit<TextInputProps, 'value' | 'style'> {
  value: string;
  minHeight: number;
}

/** Where authors write why they trade, with a count of what they wrote. */
export function NoteField({ value, minHeight, ...field }: NoteFieldProps) {
  const { colors } = useUnistyles().theme;
  return (
    <>
      <TextInput
        value={value}
        multiline
        maxLength={MOST_NOTE_CHARACTERS}
        placeholderTextColor={colors.secondaryText}
        style={[styles.field, { minHeight, fontFamily: getFontFamily() }]}
        {...field}
      />
      <Text variant="caption" color="secondary" align="right" style={tabularFigures}>
        {`${value.length}/${MOST_NOTE_CHARACTERS}`}
      </Text>
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  field: {
    padding: theme.spacing.lg,
    textAlignVertical: 'top',
    color: theme.colors.typography,
    fontSize: theme.typography.lg,
    lineHeight: 1.5 * theme.typography.lg,
    borderRadius: theme.layout.fieldRadius,
    backgroundColor: theme.semanticColors.surface.interactive,
    _web: { outlineStyle: 'none' },
  },
}));

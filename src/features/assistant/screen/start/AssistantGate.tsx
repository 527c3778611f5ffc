import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Surface } from '@/ui/display/Surface';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';

interface AssistantGateProps {
  icon: string;
  title: string;
  description: string;
  primaryLabel: string;
  onPrimary: () => void;
  onSearch: () => void;
  onMarkets: () => void;
  /** Leaves out the search. */
  hideSecondary?: boolean;
}

/** Stands in place of the conversation for those who can't have one now. */
export function AssistantGate(props: AssistantGateProps) {
  const { icon, title, description, primaryLabel, hideSecondary = false } = props;
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <ScrollView contentContainerStyle={styles.page}>
      <Surface surfaceRole="group" padding="spacious" style={styles.card} testID="ask-nuvra.gate">
        <NativeIcon sf="sparkles" name={icon} size={32} color={colors.primary} />
        <Text variant="heading" align="center" accessibilityRole="header">
          {title}
        </Text>
        <Text variant="body" color="secondary" align="center">
          {description}
        </Text>
        <View style={styles.actions}>
          <Button size="full" onPress={props.onPrimary} testID="ask-nuvra.gate.primary">
            {primaryLabel}
          </Button>
          {!hideSecondary && (
            <Button
              variant="secondary"
              size="full"
              leftIcon={{ name: 'search' }}
              onPress={props.onSearch}
              testID="ask-nuvra.gate.search"
            >
              {t('assistant.gate.search', 'Search predictions')}
            </Button>
          )}
          <Button
            variant="secondary"
            size="full"
            leftIcon={{ name: 'stats-chart' }}
            accessibilityLabel={t('assistant.gate.marketsLabel', 'Browse prediction markets')}
            onPress={props.onMarkets}
            testID="ask-nuvra.browse-markets"
          >
            {t('assistant.gate.markets', 'Browse Markets')}
          </Button>
        </View>
      </Surface>
    </ScrollView>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flexGrow: 1, justifyContent: 'center', padding: theme.layout.pageGutter },
  card: { alignItems: 'center', gap: theme.spacing.md },
  actions: { alignSelf: 'stretch', gap: theme.spacing.sm, marginTop: theme.spacing.sm },
}));

import { ActivityIndicator } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { Text } from '@/ui/text/Text';

/** The label of a primary button, or a spinner in its place. The button itself needs a spoken label. */
export function ButtonContent({ loading, label }: { loading: boolean; label: string }) {
  const { theme } = useUnistyles();
  if (loading) return <ActivityIndicator size="small" color={theme.colors.secondaryText} />;
  return (
    <Text variant="button" fontWeight="bold" color="onPrimary">
      {label}
    </Text>
  );
}

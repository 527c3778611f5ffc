import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { RetryNotice } from './RetryNotice';

interface ListEndProps {
  /** Of `getListEnd`: more is on its way, or could not be read. */
  state: 'loading' | 'failed' | undefined;
  /** "More posts could not be loaded." */
  message: string;
  /** Not needed while it is on its way. */
  onRetry?: () => void;
  /** "Loading more posts", for those who don't see it. */
  loadingLabel?: string;
  testID?: string;
}

/** Stands under the last row of a list that comes page by page. */
export function ListEnd({ state, message, onRetry, loadingLabel, testID }: ListEndProps) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.end}>
      {state === 'loading' && (
        <ActivityIndicator color={colors.secondaryText} accessibilityLabel={loadingLabel} />
      )}
      {state === 'failed' && onRetry && <RetryNotice message={message} onRetry={onRetry} testID={testID} />}
    </View>
  );
}

const styles = StyleSheet.create({
  /** As tall as what it can hold, so that nothing moves when that comes and goes. */
  end: { minHeight: 64, justifyContent: 'center' },
});

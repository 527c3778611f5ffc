import { Text } from '@/ui/text/Text';

/** What went wrong, over the button that tries again. */
export function CoinbaseError({ message }: { message: string | undefined }) {
  if (!message) return null;
  return (
    <Text variant="bodySmall" color="error" align="center" role="alert" testID="ramp.coinbase.error">
      {message}
    </Text>
  );
}

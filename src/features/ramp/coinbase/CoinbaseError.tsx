import { AlertText } from '@/ui/feedback/AlertText';

/** What went wrong, over the button that tries again. */
export function CoinbaseError({ message }: { message: string | undefined }) {
  if (!message) return null;
  return (
    <AlertText variant="bodySmall" color="error" align="center" testID="ramp.coinbase.error">
      {message}
    </AlertText>
  );
}

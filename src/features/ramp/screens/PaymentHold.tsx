import { Text } from '@/ui/text/Text';

/** Says why nobody can pay just now. */
export function PaymentHold({ text }: { text: string }) {
  return (
    <Text variant="caption" color="secondary" role="status" testID="buy.payment-hold">
      {text}
    </Text>
  );
}

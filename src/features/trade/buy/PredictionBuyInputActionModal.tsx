import { formatPriceCents } from '@/core/markets/formatting';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { InputActionModal } from '../modal/InputActionModal';
import type { PredictionBuyInputActionPayload } from '../predictionBuy';

export interface PredictionBuyInputActionModalProps extends PredictionBuyInputActionPayload {
  /** Closes the route that shows the modal. */
  closeSurface: () => void;
}

/** The purchase of one outcome: which it is, and what a share of it costs. */
export function PredictionBuyInputActionModal({
  eventTitle,
  outcome,
  side,
  onClose,
  closeSurface,
}: PredictionBuyInputActionModalProps) {
  const { t } = useTranslation();
  const isOwnSide = side === 'YES';
  const label = isOwnSide ? outcome.label : (outcome.oppositeLabel ?? t('trade.buy.no', 'No'));
  const price = isOwnSide ? outcome.probability : 1 - outcome.probability;
  return (
    <InputActionModal
      title={t('trade.buy.title', 'Buy {{outcome}}', { outcome: label })}
      subtitle={eventTitle}
      amount={{ value: formatPriceCents(price), label: t('trade.buy.price', 'Price per share') }}
      footerContent={
        <Text variant="bodySmall" color="secondary" align="center">
          {t('trade.buy.soon', 'Soon you’ll choose an amount here. For now, this is the price you pressed.')}
        </Text>
      }
      onClose={() => {
        onClose?.();
        closeSurface();
      }}
    />
  );
}

import { View } from 'react-native';
import { Button } from '@/ui/controls/Button';
import { SelectionRow } from '@/ui/controls/SelectionRow';
import { useTranslation } from '@/ui/language';
import type { MoonPayStoredCard } from '../kit/kitRecords';
import type { MoonPayCheckout } from './moonPayCheckout';

interface CardChoiceProps {
  checkout: MoonPayCheckout;
  cards: readonly MoonPayStoredCard[];
  chosen?: MoonPayStoredCard;
}

/** The cards that the person has stored with the provider. Somebody whose card was declined needs another one. */
export function CardChoice({ checkout, cards, chosen }: CardChoiceProps) {
  const { t } = useTranslation();
  return (
    <View accessibilityRole="radiogroup" testID="buy.moonpay-cards">
      {cards.map((card) => {
        const name =
          [card.brand, card.last4 && `•••• ${card.last4}`].filter(Boolean).join(' ') ||
          t('ramp.moonpay.card', 'Card');
        return (
          <SelectionRow
            key={card.id}
            title={name}
            accessibilityLabel={
              card.brand && card.last4
                ? t('ramp.moonpay.cardSpoken', '{{brand}} card ending in {{last4}}', {
                    brand: card.brand,
                    last4: card.last4,
                  })
                : name
            }
            selected={card.id === chosen?.id}
            onPress={() => card.id !== chosen?.id && checkout.chooseCard(card)}
            testID={`buy.moonpay-card.${card.last4}`}
          />
        );
      })}
      <Button variant="text" onPress={checkout.addCard} testID="buy.moonpay-another-card">
        {t('ramp.moonpay.anotherCard', 'Use another card')}
      </Button>
    </View>
  );
}

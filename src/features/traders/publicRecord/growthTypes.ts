import { t } from '@/ui/language';

interface GrowthType {
  name: string;
  explanation: string;
}

/** How a trader's money has grown. Undefined for a kind that this version does not know. */
export function getGrowthType(type: string | undefined): GrowthType | undefined {
  switch (type) {
    case 'organic_grower':
      return {
        name: t('prediction.traderDetail.capital.growthTypes.organicGrower', 'Organic grower'),
        explanation: t(
          'prediction.traderDetail.capital.organicGrower',
          'Started small and grows step by step with what earlier calls brought.',
        ),
      };
    case 'whale_compounder':
      return {
        name: t('prediction.traderDetail.capital.growthTypes.whaleCompounder', 'Whale compounder'),
        explanation: t(
          'prediction.traderDetail.capital.whaleCompounder',
          'Trades with large sums and puts what they bring into the next calls.',
        ),
      };
    case 'lucky_degen':
      return {
        name: t('prediction.traderDetail.capital.growthTypes.luckyDegen', 'Lucky degen'),
        explanation: t(
          'prediction.traderDetail.capital.luckyDegen',
          'Is wrong more often than right. A few big wins carry the result.',
        ),
      };
    case 'systematic':
      return {
        name: t('prediction.traderDetail.capital.growthTypes.systematic', 'Systematic'),
        explanation: t(
          'prediction.traderDetail.capital.systematic',
          'Gains steadily over many calls, without one that stands out.',
        ),
      };
    default:
      return undefined;
  }
}

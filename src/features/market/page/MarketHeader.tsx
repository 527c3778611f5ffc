import type { ReactNode } from 'react';
import type { SharedValue } from 'react-native-reanimated';
import { selectIsBalanceHidden, usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import { goBack } from '@/frame/goBack';
import { PredictionHeader } from '@/frame/headers/prediction/PredictionHeader';
import { useTranslation } from '@/ui/language';

interface MarketHeaderProps {
  /** Where the market trades. */
  venue?: 'polymarket' | 'hyperliquid';
  title: string;
  imageUrl?: string | null;
  /** The chance in percent, such as "62" or "<1", and whose it is. */
  percent: number | string | null;
  outcomeLabel?: string;
  closingText?: string;
  /** From 0 to 1 as the page's own title scrolls away. */
  scrollProgress: SharedValue<number>;
  /** What would pay for a trade, in dollars. Without it no balance is shown. */
  cash?: number;
  isBookmarked: boolean;
  onToggleBookmark(): void;
  onDeposit?(): void;
  /** Asks the assistant about the market. Without it there is no button. */
  onAsk?(): void;
  /** Opens what the person holds there. Without it there is no button. */
  onPositions?(): void;
  /** Before the bookmark. */
  menu?: ReactNode;
}

export const leaveMarketPage = (): void => goBack('/prediction');

/** The way back, the cash, and what can be done with the market as a whole. */
export function MarketHeader({
  venue = 'polymarket',
  title,
  imageUrl,
  percent,
  outcomeLabel,
  closingText,
  scrollProgress,
  cash,
  isBookmarked,
  onToggleBookmark,
  onDeposit,
  onAsk,
  onPositions,
  menu,
}: MarketHeaderProps) {
  const { t } = useTranslation();
  const isBalanceHidden = usePortfolioStore(selectIsBalanceHidden);
  return (
    <PredictionHeader
      backButton={{ onPress: leaveMarketPage, accessibilityLabel: t('prediction.detail.goBack', 'Go back') }}
      hidden={cash === undefined || isBalanceHidden}
      selectedVenue={venue}
      isPolymarketReady
      isHyperliquidReady
      tradingBalance={cash}
      hyperliquidBalance={cash}
      onPolymarketFunding={onDeposit}
      onHyperliquidFunding={onDeposit}
      marketContext={{
        title,
        heroImage: imageUrl,
        probability: percent,
        outcomeLabel: outcomeLabel && sayOutcome(outcomeLabel, t),
        closingText,
      }}
      scrollProgress={scrollProgress}
      rightSlot={menu}
      actions={[
        ...(onAsk
          ? [
              {
                id: 'ask',
                icon: 'sparkles-outline',
                sf: 'sparkles',
                accessibilityLabel: t('prediction.detail.ask', 'Ask Nuvra about this market'),
                onPress: onAsk,
                testID: 'prediction.detail.ask',
              },
            ]
          : []),
        ...(onPositions
          ? [
              {
                id: 'positions',
                icon: 'pie-chart-outline',
                sf: 'chart.pie',
                accessibilityLabel: t('prediction.header.positions', 'Your positions'),
                onPress: onPositions,
                testID: 'prediction.detail.positions',
              },
            ]
          : []),
        {
          id: 'bookmark',
          icon: isBookmarked ? 'bookmark' : 'bookmark-outline',
          sf: isBookmarked ? 'bookmark.fill' : 'bookmark',
          active: isBookmarked,
          accessibilityLabel: isBookmarked
            ? t('prediction.detail.removeBookmark', 'Remove from watchlist')
            : t('prediction.detail.addBookmark', 'Add to watchlist'),
          onPress: onToggleBookmark,
          testID: 'prediction.detail.bookmark',
        },
      ]}
    />
  );
}

import { formatSpendableUsd } from '@/core/figures';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import { useTranslation } from '@/ui/language';
import { TradeDock } from './dock/TradeDock';
import { TradeDockContext } from './dock/TradeDockContext';
import { openDeposit } from './EventHeader';
import { toCardOutcome } from './outcomes/OutcomeList';
import type { MarketDetail } from './useMarketDetail';

/** The buttons that buy the outcome that the page is about; none when nothing trades any more. */
export function EventDock({ detail }: { detail: MarketDetail }) {
  const { t } = useTranslation();
  const { event, layout, market, chosenId, facts, closure, cash, isHidden, isOver, openTrade } = detail;
  if (!market || isOver) return null;
  const isLarge = layout.hasOverview;
  const isChosen = !layout.isSeveral || chosenId !== null;
  const [yes, no] = market.sideNames;
  const balance = cash === undefined ? undefined : isHidden ? '••••' : formatSpendableUsd(cash);
  return (
    <TradeDock
      isLarge={isLarge}
      context={
        isLarge ? undefined : (
          <TradeDockContext
            hasBinaryYesNo={!layout.isSeveral}
            selectedOutcome={isChosen ? toCardOutcome(event, market, facts.yesPrice) : undefined}
            balanceLabel={balance && t('hip4.dock.available', '{{balance}} available', { balance })}
            onBalancePress={openDeposit}
          />
        )
      }
      sides={
        isChosen && !closure
          ? [
              { side: 'YES', label: sayOutcome(yes, t), price: facts.yesPrice },
              { side: 'NO', label: sayOutcome(no, t), price: facts.noPrice },
            ]
          : undefined
      }
      onBuy={(side) => openTrade(side)}
    />
  );
}

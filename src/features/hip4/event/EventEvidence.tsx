import { View } from 'react-native';
import { formatUsd } from '@/core/figures';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import { getReadState } from '@/core/query/readState';
import { HoldingsNotice } from '@/features/market/page/holdings/HoldingsNotice';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { Hip4LiveOrderBook } from './book/Hip4LiveOrderBook';
import { formatCompactDollars, formatEventPrice, getOutcomeLabel } from './eventTexts';
import type { EvidenceTab } from './evidence/Hip4EvidenceTabs';
import { BinaryEvidence, type MarketEvidenceProps, OutcomeEvidence } from './evidence/MarketEvidence';
import { PositionLine } from './evidence/PositionLine';
import { getRulesText } from './rulesText';
import type { MarketDetail } from './useMarketDetail';

interface EventEvidenceProps {
  detail: MarketDetail;
  selectedTab: EvidenceTab;
  onSelectTab(tab: EvidenceTab): void;
}

/** The book, the trades, the position and the rules of the outcome that the page is about. */
export function EventEvidence({ detail, selectedTab, onSelectTab }: EventEvidenceProps) {
  const { t } = useTranslation();
  const { event, layout, market, facts, isAuthenticated, isHidden, cameFrom } = detail;
  if (!market) return null;
  const { positionValue, publicTrades, fills, bookDepth, reads } = facts;
  const holdings = isAuthenticated ? getReadState(reads.position) : 'complete';
  const evidence: MarketEvidenceProps = {
    activity: { publicTrades, fills, reads: reads.activity },
    depthSummary: Number.isFinite(bookDepth)
      ? t('hip4.evidence.depthInBook', '{{amount}} in the book', { amount: formatCompactDollars(bookDepth) })
      : '--',
    tradesSummary: publicTrades[0]
      ? t('hip4.evidence.lastTrade', 'Last at {{price}}', { price: formatEventPrice(publicTrades[0].price) })
      : reads.activity[0]?.data === undefined
        ? '--'
        : t('hip4.evidence.noTrades', 'No trades yet'),
    depthContent: <OutcomeDepth detail={detail} />,
    positionContent:
      holdings === 'failed' ? (
        <HoldingsNotice reads={reads.position} />
      ) : isAuthenticated && facts.hasPosition ? (
        <Position detail={detail} />
      ) : null,
    isPositionKnown: holdings === 'complete',
    positionValue: positionValue === null ? null : isHidden ? '••••' : formatUsd(positionValue),
    rules: getRulesText(event, market),
  };
  if (!layout.isSeveral) {
    return (
      <BinaryEvidence {...evidence} isCompact={layout.hasOverview} startsWithPosition={cameFrom !== null} />
    );
  }
  return (
    <View style={{ gap: 8 }}>
      <Text variant="h3" role="heading">
        {getOutcomeLabel(event, market.name)}
      </Text>
      <OutcomeEvidence {...evidence} selectedTab={selectedTab} onSelectTab={onSelectTab} />
    </View>
  );
}

export function OutcomeDepth({ detail: { market, facts, selectLevel } }: { detail: MarketDetail }) {
  if (!market) return null;
  return (
    <Hip4LiveOrderBook
      book={facts.book}
      sideNames={market.sideNames}
      yesPrice={facts.yesPrice}
      noPrice={facts.noPrice}
      onSelectLevel={selectLevel}
    />
  );
}

function Position({ detail: { market, facts, closure, openTrade, isHidden } }: { detail: MarketDetail }) {
  const { t } = useTranslation();
  const { yesBalance, noBalance, yesPrice, noPrice, yesPaid, noPaid } = facts;
  const [yes, no] = market?.sideNames ?? [];
  return (
    <View>
      {yesBalance > 0 && (
        <PositionLine
          label={sayOutcome(yes || 'Yes', t)}
          side="YES"
          balance={yesBalance}
          paid={yesPaid}
          price={yesPrice}
          isHidden={isHidden}
          onSell={closure ? undefined : () => openTrade('YES', 'sell')}
        />
      )}
      {noBalance > 0 && (
        <PositionLine
          label={sayOutcome(no || 'No', t)}
          side="NO"
          balance={noBalance}
          paid={noPaid}
          price={noPrice}
          isHidden={isHidden}
          onSell={closure ? undefined : () => openTrade('NO', 'sell')}
        />
      )}
    </View>
  );
}

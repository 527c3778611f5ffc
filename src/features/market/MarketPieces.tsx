import { MarketOutcomeRail, type OutcomeRailItem } from '@/features/cards/outcomes/MarketOutcomeRail';
import { OutcomeLadderRow } from '@/features/cards/outcomes/OutcomeLadderRow';
import { PlatformBadge } from '@/features/cards/PlatformBadge';
import { PositionFactRow } from '@/features/positions/rows/PositionFactRow';
import { PredictionRestrictionNotice } from '@/features/trade/notices/PredictionRestrictionNotice';
import { Card } from '@/ui/display/Card';
import { SectionHeader } from '@/ui/display/SectionHeader';
import { Specimen } from '@/ui/gallery/Specimen';

const trade: OutcomeRailItem[] = [
  {
    key: 'yes',
    label: 'Buy more Yes',
    price: '62¢',
    tone: 'positive',
    line: 'payout',
    lineText: '$10 pays $16.13',
  },
  { key: 'no', label: 'Buy No', price: '39¢', tone: 'negative', line: 'payout', lineText: '$10 pays $25.64' },
];

const game = (home: string, away: string): OutcomeRailItem[] => [
  { key: 'home', label: home, price: '58¢', share: 0.58, score: 2, color: '#32C7F4', change: 0.03 },
  { key: 'away', label: away, price: '42¢', share: 0.42, score: 1, color: '#F97316', change: -0.03 },
];

/** The small views that market pages and game cards are made of, in the gallery. */
export function MarketPieces() {
  return (
    <>
      <Specimen name="Trade buttons">
        <MarketOutcomeRail items={trade} />
      </Specimen>
      <Specimen name="A game, and one whose names need the ledger">
        <MarketOutcomeRail items={game('Halden', 'Estara')} fallbackToLedgerOnLabelWrap />
        <MarketOutcomeRail
          items={game('Port Halden Wanderers', 'Estara Athletic Club')}
          fallbackToLedgerOnLabelWrap
        />
      </Specimen>
      <Specimen name="Ladder">
        <SectionHeader title="2 outcomes" trailing="Tap a price to buy Yes or No" />
        <Card>
          <OutcomeLadderRow
            label="Maren Oduya"
            percent="52%"
            share={0.52}
            price="52¢"
            change={0.04}
            comboEligible
          />
        </Card>
        <Card>
          <OutcomeLadderRow
            label="Rafael Stone"
            percent="0%"
            share={0}
            price="0¢"
            change={0}
            flatLabel="— flat"
            disabled
          />
        </Card>
      </Specimen>
      <Specimen name="A position's facts, and trading turned off">
        <PositionFactRow value="$51.20" pnl={8.4} ends="Jul 4" />
        <Card>
          <PredictionRestrictionNotice />
        </Card>
      </Specimen>
      <Specimen name="Venues" inline>
        <PlatformBadge platform="polymarket" />
        <PlatformBadge platform="hyperliquid" />
        <PlatformBadge platform="polymarket" variant="logo" size="medium" />
        <PlatformBadge platform="hyperliquid" variant="logo" size="medium" />
      </Specimen>
    </>
  );
}

import { View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Text } from '@/ui/text/Text';
import type { WelcomeSelection } from '../welcomeViews';
import { Fact, MarketHeading, Note, Separator, useOutcomeColor } from './WelcomePieces';
import { welcomeStyles as styles } from './welcomeStyles';

interface ReviewStageProps {
  selection: WelcomeSelection;
  budgetUsd: string | undefined;
  hasCredit: boolean;
  accountLabel: string;
  accountIdentity: string;
  isExpired: boolean;
}

/** What is about to be bought, and what it may bring. */
export function ReviewStage({
  selection: { market, outcome },
  budgetUsd,
  hasCredit,
  accountLabel,
  accountIdentity,
  isExpired,
}: ReviewStageProps) {
  const color = useOutcomeColor()(outcome.id);
  return (
    <>
      <MarketHeading market={market}>
        <Text variant="bodySmall" fontWeight="semiBold" style={[styles.figures, { color }]}>
          {`${outcome.label} · ${outcome.priceLabel} per share`}
        </Text>
        <Text variant="caption" color="secondary">
          {`Trading closes ${market.closes}`}
        </Text>
      </MarketHeading>
      <View>
        <Fact
          strong
          label={budgetUsd ? '$1.10 total · Fees included' : '$1.00 prediction'}
          value="You pay $0"
        />
        {hasCredit && <Note text="Using your existing Nuvra credit." />}
      </View>
      <View style={styles.card}>
        <Fact
          label="Estimated shares"
          value={`${outcome.estimatedShares} ${outcome.label}`}
          valueColor={color}
        />
        <Separator />
        <Fact label={`Payout if ${outcome.label} wins`} value={outcome.estimatedPayout} />
      </View>
      <Note
        text={
          budgetUsd
            ? 'Estimated payout depends on the shares filled. A losing pick pays $0.'
            : 'Estimated payout includes the $1 stake. A losing pick pays $0.'
        }
      />
      {accountLabel !== '' && (
        <Note text={`Your shares go to your ${accountLabel}${accountIdentity && ` · ${accountIdentity}`}`} />
      )}
      {isExpired && <ExpiredCard />}
    </>
  );
}

function ExpiredCard() {
  const { colors, sizes } = useUnistyles().theme;
  return (
    <View style={styles.card} aria-live="polite">
      <View style={styles.heading}>
        <NativeIcon name="refresh-outline" size={sizes.iconLg} color={colors.typography} />
        <Text variant="body" fontWeight="semiBold" style={styles.headingText}>
          Let’s refresh that price
        </Text>
      </View>
      <Text variant="bodySmall" color="secondary">
        This estimate has expired. Refresh to review the latest shares and payout before confirming.
      </Text>
    </View>
  );
}

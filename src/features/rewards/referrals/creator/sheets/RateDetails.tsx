import { View } from 'react-native';
import { TransferRow } from '@/features/transfers/kit/TransferPieces';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { useAffiliateProgram } from '../../affiliateQueries';
import { formatRate, getReferralTierLabel } from '../referralTexts';
import { Loaded } from './ReferralSheet';

/** What the person's tier earns of the fees of friends, and of those whom friends bring. */
export function RateDetails({ tierName }: { tierName: string }) {
  const { t } = useTranslation();
  const program = useAffiliateProgram();
  const nameLevel = (level: number) => {
    if (level === 1) return t('referrals.rates.friends', 'Your friends');
    if (level === 2) return t('referrals.rates.theirFriends', 'Their friends');
    return t('referrals.rates.level', 'Level {{level}}', { level });
  };
  return (
    <Loaded query={program}>
      {({ tiers, levels }) => {
        const rate = tiers.find(({ name }) => name === tierName)?.rate;
        return (
          <>
            <Text variant="bodySmall" color="secondary">
              {t('referrals.rates.intro', 'Your share of trading fees in the {{tier}} tier:', {
                tier: getReferralTierLabel(t, tierName),
              })}
            </Text>
            <View>
              {levels.map((share, index) => (
                <TransferRow
                  key={nameLevel(index + 1)}
                  label={nameLevel(index + 1)}
                  value={formatRate(rate === undefined || share === null ? undefined : rate * share)}
                />
              ))}
            </View>
          </>
        );
      }}
    </Loaded>
  );
}

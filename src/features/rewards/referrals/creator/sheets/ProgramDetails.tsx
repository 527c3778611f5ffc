import { View } from 'react-native';
import { TransferRow } from '@/features/transfers/kit/TransferPieces';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { useAffiliateCampaigns, useAffiliateLeaderboard, useAffiliateProgram } from '../../affiliateQueries';
import { formatCommission, formatRate, getReferralTierLabel } from '../referralTexts';
import { Loaded, SheetSection } from './ReferralSheet';

/** How the programme works, what runs just now, and who does best. */
export function ProgramDetails() {
  const { t } = useTranslation();
  const program = useAffiliateProgram();
  const campaigns = useAffiliateCampaigns().data?.campaigns ?? [];
  const leaders = useAffiliateLeaderboard().data?.leaderboard ?? [];
  return (
    <Loaded query={program}>
      {({ tiers }) => (
        <>
          <Text variant="bodySmall" color="secondary">
            {t(
              'referrals.program.intro',
              'Friends who join with your link earn you a share of their fees. The more you bring, the larger it is.',
            )}
          </Text>
          <View>
            {tiers.map(({ name, rate, minReferrals }) => (
              <TransferRow
                key={name}
                label={
                  minReferrals
                    ? t('referrals.program.tier', '{{name}}, from {{number}} friends', {
                        name: getReferralTierLabel(t, name),
                        number: minReferrals,
                      })
                    : getReferralTierLabel(t, name)
                }
                value={formatRate(rate)}
              />
            ))}
          </View>
          {campaigns.map(({ id, title }) => (
            <Text key={id} variant="body" fontWeight="semiBold">
              {title}
            </Text>
          ))}
          {leaders.length > 0 && (
            <SheetSection title={t('referrals.program.leaders', 'Top referrers')}>
              {leaders.map(({ rank, userName, earned }) => (
                <TransferRow key={rank} label={`${rank}. @${userName}`} value={formatCommission(earned)} />
              ))}
            </SheetSection>
          )}
        </>
      )}
    </Loaded>
  );
}

import { View } from 'react-native';
import { TransferRow } from '@/features/transfers/kit/TransferPieces';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { useAffiliateAttribution, useAffiliateProgram } from '../../affiliateQueries';
import { ReferralCodeEntry } from '../../ReferralCodeEntry';
import { formatRate } from '../referralTexts';
import { Loaded } from './ReferralSheet';

/** What friends get back of their fees, and what the person does who was brought themselves. */
export function FriendCashbackDetails() {
  const { t } = useTranslation();
  const program = useAffiliateProgram();
  const { data: own } = useAffiliateAttribution();
  return (
    <>
      <Loaded query={program}>
        {({ kickbackRate }) => (
          <>
            <Text variant="bodySmall" color="secondary">
              {t(
                'referrals.cashback.intro',
                'Whoever joins with a friend’s link gets part of their fees back.',
              )}
            </Text>
            <View>
              <TransferRow
                label={t('referrals.cashback.friends', 'Your friends get back')}
                value={formatRate(kickbackRate)}
              />
              {own?.isReferred && (
                <TransferRow
                  label={
                    own.referrerUsername
                      ? t('referrals.cashback.by', 'You, invited by @{{name}}', {
                          name: own.referrerUsername,
                        })
                      : t('referrals.cashback.own', 'You get back')
                  }
                  value={formatRate(own.kickbackRate)}
                  testID="referrals.cashback.own"
                />
              )}
            </View>
          </>
        )}
      </Loaded>
      <ReferralCodeEntry />
    </>
  );
}

import { View } from 'react-native';
import { formatUsd } from '@/core/figures';
import { TransferRow } from '@/features/transfers/kit/TransferPieces';
import { formatDateAs } from '@/platform/formats';
import { type Translate, useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { useAffiliateCommissions } from '../../affiliateQueries';
import { NextPage } from '../NextPage';
import { Loaded } from './ReferralSheet';

const nameStatus = (status: string, t: Translate): string => {
  if (status === 'available') return t('referrals.earnings.available', 'to claim');
  if (status === 'pending') return t('referrals.earnings.pending', 'pending');
  return status === 'paid' ? t('referrals.earnings.paid', 'claimed') : status;
};

/** Every commission, the latest first. */
export function EarningsDetails() {
  const { t } = useTranslation();
  const query = useAffiliateCommissions();
  return (
    <Loaded query={query}>
      {({ pages }) => {
        const commissions = pages.flatMap((page) => page.commissions);
        if (commissions.length === 0) {
          return (
            <Text variant="body" color="secondary">
              {t('referrals.earnings.none', 'Commission shows up here once a friend trades.')}
            </Text>
          );
        }
        return (
          <>
            <View>
              {commissions.map(({ id, amount, status, userName, createdAt }) => (
                <TransferRow
                  key={id}
                  label={[userName && `@${userName}`, formatDateAs(createdAt), nameStatus(status, t)]
                    .filter(Boolean)
                    .join(' · ')}
                  value={formatUsd(amount)}
                  testID="referrals.commission"
                />
              ))}
            </View>
            <NextPage query={query} testID="referrals.earnings.more" />
          </>
        );
      }}
    </Loaded>
  );
}

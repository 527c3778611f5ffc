import { View } from 'react-native';
import { getListEnd } from '@/core/query/readState';
import { formatUsd } from '@/core/sdk/formatters';
import { TransferRow } from '@/features/transfers/kit/TransferPieces';
import { formatDate } from '@/platform/formats';
import { Button } from '@/ui/controls/Button';
import { type Translate, useTranslation } from '@/ui/language';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { Text } from '@/ui/text/Text';
import { useAffiliateCommissions } from '../../affiliateQueries';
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
                  label={[userName && `@${userName}`, formatDate(createdAt), nameStatus(status, t)]
                    .filter(Boolean)
                    .join(' · ')}
                  value={formatUsd(amount)}
                  testID="referrals.commission"
                />
              ))}
            </View>
            {getListEnd(query) === 'failed' ? (
              <RetryNotice
                message={t('creator.referrals.notLoaded', 'This couldn’t be loaded.')}
                onRetry={() => void query.fetchNextPage()}
              />
            ) : (
              query.hasNextPage && (
                <Button
                  variant="secondary"
                  loading={query.isFetchingNextPage}
                  onPress={() => void query.fetchNextPage()}
                  testID="referrals.earnings.more"
                >
                  {t('referrals.earnings.more', 'Show more')}
                </Button>
              )
            )}
          </>
        );
      }}
    </Loaded>
  );
}

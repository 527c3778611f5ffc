import { View } from 'react-native';
import { messageOf } from '@/core/errorMessage';
import { formatUsd } from '@/core/figures';
import { getReadState } from '@/core/query/readState';
import { toasts } from '@/core/toasts';
import { TransferNotice, TransferRow } from '@/features/transfers/kit/TransferPieces';
import { formatDateAs } from '@/platform/formats';
import { Button } from '@/ui/controls/Button';
import { haptics } from '@/ui/haptics';
import { type Translate, useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { ClaimOutcomeUnknownError } from '../../affiliate/affiliateClaim';
import { type useAffiliate, useAffiliatePayouts } from '../../affiliateQueries';
import { formatCommission } from '../referralTexts';
import { Loaded, SheetSection } from './ReferralSheet';

/** Sends the available commission on its way. The screen holds the claim, so that closing this ends nothing. */
export function ClaimDetails({ affiliate }: { affiliate: ReturnType<typeof useAffiliate> }) {
  const { t } = useTranslation();
  const payoutsQuery = useAffiliatePayouts();
  const payouts = payoutsQuery.data?.payouts ?? [];
  const { summary, canClaim, isClaiming, nextBatchDate } = affiliate;
  const claim = async () => {
    try {
      await affiliate.claim();
    } catch {
      // The sheet shows the claim's own failure.
      haptics.error();
      return;
    }
    haptics.success();
    toasts.success(t('referrals.claim.done', 'Your commission is on its way'));
  };
  return (
    <>
      <View>
        <TransferRow
          label={t('referrals.claim.available', 'Available')}
          value={formatCommission(summary?.available)}
          testID="referrals.claim.available"
        />
        <TransferRow
          label={t('referrals.claim.pending', 'Not yet available')}
          value={formatCommission(summary?.pending)}
        />
        {nextBatchDate && (
          <TransferRow label={t('referrals.claim.next', 'Next payout')} value={formatDateAs(nextBatchDate)} />
        )}
      </View>
      {affiliate.claimMutation.error && !isClaiming && (
        // Without an answer, nobody knows yet that the claim has failed.
        <TransferNotice error={!(affiliate.claimMutation.error instanceof ClaimOutcomeUnknownError)}>
          {messageOf(affiliate.claimMutation.error) ??
            t('referrals.claim.refused', 'Your commission could not be claimed.')}
        </TransferNotice>
      )}
      {summary?.minPayout !== undefined && !canClaim && (
        <Text variant="caption" color="secondary">
          {t('referrals.claim.minimum', 'You can claim from {{amount}} on.', {
            amount: formatUsd(summary.minPayout),
          })}
        </Text>
      )}
      <Button
        size="full"
        disabled={!canClaim}
        loading={isClaiming}
        onPress={() => void claim()}
        testID="referrals.claim.submit"
      >
        {t('referrals.claim.submit', 'Claim')}
      </Button>
      {getReadState([payoutsQuery]) === 'failed' && (
        <SheetSection title={t('referrals.claim.payouts', 'Payouts')}>
          <Loaded query={payoutsQuery}>{() => null}</Loaded>
        </SheetSection>
      )}
      {payouts.length > 0 && (
        <SheetSection title={t('referrals.claim.payouts', 'Payouts')}>
          {payouts.map(({ id, amount, status, createdAt }) => (
            <TransferRow
              key={id}
              label={[formatDateAs(createdAt), namePayout(status, t)].filter(Boolean).join(' · ')}
              value={formatCommission(amount)}
              testID="referrals.payout"
            />
          ))}
        </SheetSection>
      )}
    </>
  );
}

function namePayout(status: string, t: Translate): string {
  if (status === 'paid') return t('referrals.claim.paid', 'paid');
  if (status === 'failed') return t('referrals.claim.failed', 'failed');
  return status && t('referrals.claim.onItsWay', 'on its way');
}

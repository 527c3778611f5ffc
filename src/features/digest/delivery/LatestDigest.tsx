import { segment } from '@/core/backendPaths';
import { readableData } from '@/core/social/readableData';
import { SettingsForm } from '@/features/settings/kit/SettingsForm';
import { openScreen } from '@/frame/navigationGuard';
import { useTranslation } from '@/ui/language';
import { useSocialDigestDelivery } from '../digestQueries';
import { formatDay } from '../digestTimes';

/** Leads back to the newest digest, whose notification may be gone. */
export function LatestDigest({ deliveryId }: { deliveryId: string | null }) {
  const { t } = useTranslation();
  const delivery = readableData(useSocialDigestDelivery(deliveryId ?? ''))?.delivery;
  if (!delivery) return null;
  const open = () => openScreen(`/social/digest/${segment(delivery.id)}`);
  return (
    <SettingsForm
      scrollEnabled={false}
      testID="morning-digest.latest"
      sections={[
        {
          key: 'latest',
          items: [
            {
              key: 'latest',
              kind: 'action',
              title: t('digest.latest', 'Latest digest'),
              subtitle: formatDay(delivery.localDate),
              onPress: open,
              testID: 'morning-digest.latest.open',
            },
          ],
        },
      ]}
    />
  );
}

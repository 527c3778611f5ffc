import { type Href, router } from 'expo-router';
import { segment } from '@/core/backendPaths';
import { useSocialDigestDelivery } from '@/features/digest/digestQueries';
import { SettingsForm } from '@/features/settings/kit/SettingsForm';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { useTranslation } from '@/ui/language';
import { readableData } from '../readableData';

/** Leads back to the newest digest, whose notification may be gone. */
export function LatestDigest({ deliveryId }: { deliveryId: string | null }) {
  const { t } = useTranslation();
  const delivery = readableData(useSocialDigestDelivery(deliveryId ?? ''))?.delivery;
  if (!delivery) return null;
  const open = () =>
    runGuarded(DOUBLE_TAP_MS, () => router.push(`/social/digest/${segment(delivery.id)}` as Href));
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
              subtitle: delivery.localDate,
              onPress: open,
              testID: 'morning-digest.latest.open',
            },
          ],
        },
      ]}
    />
  );
}

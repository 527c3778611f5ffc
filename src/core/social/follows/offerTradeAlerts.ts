import { waitForFreeScreen } from '@/core/freeScreen';
import type { UnknownRecord } from '@/core/records';
import { noteOwner } from '@/core/session/owner';
import { toasts } from '@/core/toasts';
import { translate } from '@/core/translate';
import { confirmAction } from '@/platform/alerts';
import { canReceivePush } from '@/platform/push';
import type { SocialSettingsPatch } from '../records/socialMeRecords';
import { reachDevice } from './reachDevice';

/**
 * Asks somebody who has just followed a trader whether they want to hear of trades. Asked once, whatever they say, and only
 * where alerts can arrive.
 */
export async function offerTradeAlerts(
  save: (patch: SocialSettingsPatch) => Promise<unknown>,
  updateUser: (changes: UnknownRecord) => Promise<boolean>,
): Promise<void> {
  if (!canReceivePush()) return;
  const owner = noteOwner();
  const notificationPromptAcknowledgements = { followingTrades: true };
  try {
    await owner.settle(waitForFreeScreen());
    const isWanted = await owner.settle(
      confirmAction({
        title: translate('social.notifications.tradeAlertsTitle', 'Get trade alerts?'),
        message: translate(
          'social.notifications.tradeAlertsMessage',
          'We can tell you when traders you follow make a trade.',
        ),
        confirm: translate('social.notifications.notifyMe', 'Notify me'),
        cancel: translate('social.common.notNow', 'Not now'),
      }),
    );
    if (!isWanted) {
      await save({ notificationPromptAcknowledgements });
      return;
    }
    await owner.settle(
      save({ notificationPreferences: { followingTrades: true }, notificationPromptAcknowledgements }),
    );
    if (await reachDevice(updateUser, { requestPermission: true })) return;
    owner.assertCurrent();
    toasts.error(
      translate(
        'social.notifications.enableSystemSettings',
        'Turn on notifications in your phone’s settings.',
      ),
    );
  } catch {
    // The follow itself has worked. The switch in the settings tells what holds.
  }
}

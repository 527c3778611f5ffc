import * as v from 'valibot';
import { ANALYTICS_EVENTS, track } from '@/core/analytics';
import { queryClient } from '@/core/query';
import { maybe } from '@/core/schemas';
import { deviceHome } from '@/core/stores/homes';
import { fundingDepositKeys } from '@/features/deposit/fundingDepositKeys';
import { createAppLink, openLink } from '@/platform/links';
import {
  clearLastPushTap,
  getLastPushTap,
  type PushNotice,
  subscribeToPush,
  subscribeToPushTaps,
} from '@/platform/push';
import { closeOpenSheets } from '../sheets/SheetHostNext';

const MaybeText = maybe(v.string());
const Payload = v.fallback(
  v.object({ type: MaybeText, status: MaybeText, url: MaybeText, deeplink: MaybeText, deepLink: MaybeText }),
  {},
);

/** The app tells of a deposit's end itself. */
export function isTerminalFundingNotice({ data }: PushNotice): boolean {
  const { type, status } = v.parse(Payload, data);
  return type === 'funding_deposit_status' && (status === 'completed' || status === 'failed');
}

function refreshFor(notice: PushNotice): void {
  if (isTerminalFundingNotice(notice))
    void queryClient.invalidateQueries({ queryKey: fundingDepositKeys.all });
}

const TAPPED_KEY = 'nuvra.push.tapped';
const MOST_TAPPED = 20;

/**
 * One tap can come again: as the one that the phone remembers, and days later, when Android has closed the app meanwhile and
 * starts it as it was started last.
 */
function isFirstTap({ id }: PushNotice): boolean {
  const tapped = (deviceHome.fast.getItem(TAPPED_KEY) ?? '').split('\n');
  if (tapped.includes(id)) return false;
  deviceHome.fast.setItem(TAPPED_KEY, [id, ...tapped].slice(0, MOST_TAPPED).join('\n'));
  return true;
}

function openTapped(notice: PushNotice): void {
  clearLastPushTap();
  if (!isFirstTap(notice)) return;
  refreshFor(notice);
  const { type = '', url, deeplink, deepLink } = v.parse(Payload, notice.data);
  const destination = url ?? deeplink ?? deepLink;
  void track(ANALYTICS_EVENTS.NOTIFICATION_OPENED, {
    notification_type: /^[a-z_]{1,60}$/.test(type) ? type : 'unknown',
    has_destination: Boolean(destination),
  });
  if (!destination) return;
  const link = destination.includes('://') ? destination : createAppLink(destination);
  void closeOpenSheets().then(() => openLink(link));
}

/** Acts on notices and on taps, first on a tap that came while nobody listened. Returns what ends this. */
export function listenToPush(): () => void {
  const stops = [subscribeToPush(refreshFor), subscribeToPushTaps(openTapped)];
  const remembered = getLastPushTap();
  if (remembered) openTapped(remembered);
  return () => {
    for (const stop of stops) stop();
  };
}

import { type Href, router } from 'expo-router';
import { useEffect } from 'react';
import * as v from 'valibot';
import { useAuthStore } from '@/core/auth/authStore';
import { getCurrentUserId } from '@/core/auth/profileUpdate';
import { nuvraTransport, type TransportMessage } from '@/core/realtime/NuvraTransport';
import { IdText, KnownFigure, maybe } from '@/core/schemas';
import { getAccessToken } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import { dismissAllSheets } from '@/frame/sheets/presentSheet';
import { invalidateGamificationQueries } from './gamificationQueries';
import { showXpToast } from './showXpToast';

const Award = v.object({
  type: v.literal('SEASON_XP_AWARDED'),
  eventId: IdText,
  amountXp: KnownFigure,
  label: maybe(v.string()),
  /** A path of the app. The router would open any other address outside it. */
  deepLink: maybe(v.pipe(v.string(), v.regex(/^\/(?![/\\])/))),
});

const REMEMBERED_MS = 60_000;
/** The server repeats an award until it is acknowledged, also to a later subscription. */
const seenAwards = new Set<string>();

/** Tells the signed-in person of every award of XP, once. */
export function useSeasonXpNotifications(enabled = true): void {
  const userId = useAuthStore(({ user }) => user?.id);
  useEffect(() => (enabled && userId !== undefined ? followAwards() : undefined), [enabled, userId]);
}

function followAwards(): () => void {
  const owner = noteOwner({ account: getCurrentUserId });
  const timers: ReturnType<typeof setTimeout>[] = [];
  let isAlive = true;
  const isCurrent = () => isAlive && owner.isCurrent();
  const canSend = () => isCurrent() && nuvraTransport.isConnected();

  async function subscribe() {
    if (!canSend()) return;
    // Without a token nothing is sent; the next connection tries again.
    const token = await getAccessToken().catch(() => null);
    if (token && canSend()) nuvraTransport.send({ type: 'SUBSCRIBE_SEASON_XP', token });
  }

  function receive(message: TransportMessage) {
    const award = v.safeParse(Award, message);
    if (!isCurrent() || !award.success) return;
    const { eventId, amountXp, label, deepLink } = award.output;
    if (seenAwards.has(eventId)) return;
    seenAwards.add(eventId);
    timers.push(setTimeout(() => seenAwards.delete(eventId), REMEMBERED_MS));
    const onPress = deepLink ? () => openAwardPage(deepLink as Href) : undefined;
    showXpToast(amountXp, label, { id: `xp-${eventId}`, onPress });
    nuvraTransport.send({ type: 'ACK_SEASON_XP', eventIds: [eventId] });
    void invalidateGamificationQueries();
  }

  const release = nuvraTransport.onMessage(
    ['SEASON_XP_AWARDED', 'SEASON_XP_SUBSCRIPTION_CONFIRMED'],
    receive,
  );
  void subscribe();
  const stopResubscribing = nuvraTransport.onConnected(() => void subscribe());
  return () => {
    isAlive = false;
    for (const timer of timers) clearTimeout(timer);
    // While the socket is still there.
    nuvraTransport.send({ type: 'UNSUBSCRIBE_SEASON_XP' });
    release();
    stopResubscribing();
  };
}

/** Notices stand over open sheets, and the page would come up under them. */
function openAwardPage(href: Href): void {
  dismissAllSheets().catch(() => undefined);
  router.push(href);
}

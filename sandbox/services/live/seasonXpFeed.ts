/*
 * Tells one connection of the XP awards of whoever's token it last showed. One listener lasts as
 * long as the connection, and the subscriber's id decides which awards pass through it.
 */
import { textsOf } from '../../api.ts';
import { readAccessToken } from '../../world/people/people.ts';
import {
  acknowledgeAwards,
  subscribeToAwards,
  unacknowledgedAwards,
  type XpLog,
} from '../../world/people/xpLedger.ts';
import type { LiveFamily } from './liveFamily.ts';

/** The person's awards of XP. Each is repeated at every subscription until it is acknowledged. */
export const seasonXpFeed: LiveFamily = (sandbox, { send, onClose }) => {
  let subscriberId: string | undefined;
  const tell = ({ id, xp, reason, deepLink }: XpLog) =>
    send({ type: 'SEASON_XP_AWARDED', eventId: id, amountXp: xp, label: reason, deepLink });
  onClose(subscribeToAwards(sandbox, (personId, award) => personId === subscriberId && tell(award)));
  return {
    SUBSCRIBE_SEASON_XP({ token }) {
      // A token that names nobody also ends the subscription before it, without a word to the
      // client.
      subscriberId = readAccessToken(sandbox, String(token))?.person.id;
      if (subscriberId === undefined) return;
      send({ type: 'SEASON_XP_SUBSCRIPTION_CONFIRMED' });
      // The backlog follows the confirmation, oldest subscription or not, until each award is
      // acknowledged.
      for (const award of unacknowledgedAwards(sandbox, subscriberId)) tell(award);
    },
    ACK_SEASON_XP({ eventIds }) {
      // Without a subscriber there is nobody to acknowledge for, so the message is ignored.
      if (subscriberId !== undefined) acknowledgeAwards(sandbox, subscriberId, textsOf(eventIds));
    },
    UNSUBSCRIBE_SEASON_XP() {
      subscriberId = undefined;
    },
  };
};

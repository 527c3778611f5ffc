import { activitiesOf, shownActivity } from '../../world/traders/activities.ts';
import type { LiveFamily } from './liveFamily.ts';

/** Working out what happened takes a while, and nobody misses it by two seconds. */
const LOOK_EVERY_MS = 2000;

/** Notable events of the markets, as they become known after the subscription. */
export const activityFeed: LiveFamily = (sandbox, { origin, send, onTick }) => {
  let seen: { at: number; ids: Set<string> } | undefined;
  const look = () => {
    const activities = activitiesOf(sandbox);
    const news = activities.filter(({ id }) => seen && !seen.ids.has(id));
    seen = { at: sandbox.now(), ids: new Set(activities.map(({ id }) => id)) };
    return news;
  };
  onTick(() => {
    if (!seen || sandbox.now() - seen.at < LOOK_EVERY_MS) return;
    const activities = look().map((one) => shownActivity(one, origin));
    if (activities.length > 0) send({ type: 'ACTIVITY_UPDATE', activities });
  });
  return {
    SUBSCRIBE_ACTIVITY() {
      if (!seen) look();
    },
    UNSUBSCRIBE_ACTIVITY() {
      seen = undefined;
    },
  };
};

import { guildApi } from '@/core/social/guilds/guildApi';
import type { GuildBadges } from '@/core/social/guilds/guildRecords';

const MOST_KEYS = 50;
const canceled = () => new Error('Badge refresh canceled');

/** The clans of these people, asked for in turn where they are too many for one request. */
export async function lookUpBadges(keys: readonly string[], signal: AbortSignal): Promise<GuildBadges> {
  const found: GuildBadges = {};
  for (let start = 0; start < keys.length; start += MOST_KEYS) {
    const chunk = keys.slice(start, start + MOST_KEYS);
    const idsOf = (prefix: string) =>
      chunk.filter((key) => key.startsWith(prefix)).map((key) => key.slice(prefix.length));
    const request = { profileIds: idsOf('profile:'), userIds: idsOf('user:') };
    if (signal.aborted) throw canceled();
    const badges = await guildApi.badges(request, signal).catch((error: unknown) => {
      throw signal.aborted ? canceled() : error;
    });
    Object.assign(found, badges);
  }
  return found;
}

import type { GuildFields } from '@/core/social/guilds/guildRecords';

export const GUILD_NAME_LENGTH = 32;
const GUILD_TAG_LENGTH = 5;

/** A tag has only capitals and digits; the rest never gets into the field. */
export const cleanGuildTag = (text: string): string =>
  text
    .toUpperCase()
    .replace(/[^A-Z0-9]/g, '')
    .slice(0, GUILD_TAG_LENGTH);

/** What the form hands in, or nothing while it is incomplete. */
export function readGuildFields({ name, tag, icon, color }: GuildFields): GuildFields | undefined {
  const words = name.trim().replace(/\s+/g, ' ');
  return words.length >= 3 && tag.length >= 2 ? { name: words, tag, icon, color } : undefined;
}

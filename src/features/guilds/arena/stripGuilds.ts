import type { Guild } from '@/core/social/guilds/guildRecords';

/** The clans of the discovery strip: the viewer's active clan first, then the directory's, five at most. */
export function getStripGuilds(directory: readonly Guild[], own: Guild | null | undefined): Guild[] {
  if (own?.status !== 'active') return directory.slice(0, 5);
  const listed = directory.find(({ id }) => id === own.id);
  const first: Guild = listed ?? {
    ...own,
    membersPreview: [],
    pnl: { totalUsd: null, status: 'unavailable' },
  };
  return [first, ...directory.filter(({ id }) => id !== own.id)].slice(0, 5);
}

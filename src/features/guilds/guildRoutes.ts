import { type Href, router } from 'expo-router';
import { segment } from '@/core/backendPaths';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';

export const GUILDS_ROUTE = '/guilds' as Href;
export const guildRoute = (guildId: string): Href => `/guilds/${segment(guildId)}` as Href;

const push = (route: Href) => runGuarded(DOUBLE_TAP_MS, () => router.push(route));

/** The home of clans, with the whole directory. */
export const openGuilds = () => push(GUILDS_ROUTE);
export const openGuild = (guildId: string) => push(guildRoute(guildId));
export const openGuildCreation = () => push('/guilds/create' as Href);
export const openGuildInvite = (inviteId: string) => push(`/guilds/invite/${segment(inviteId)}` as Href);
export const openGuildChat = (guildId: string) => push(`/chat/${segment(`guild:${guildId}`)}` as Href);

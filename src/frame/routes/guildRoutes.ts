/*
 * Builds the addresses of the guild screens and opens them through openScreen, so that a double
 * tap opens one screen. Ids pass through segment before they enter a path.
 */
import type { Href } from 'expo-router';
import { segment } from '@/core/backendPaths';
import { openScreen } from '@/frame/navigationGuard';

export const GUILDS_ROUTE = '/guilds' as Href;
export const guildRoute = (guildId: string): Href => `/guilds/${segment(guildId)}` as Href;

/** The home of clans, with the whole directory. */
export const openGuilds = () => openScreen(GUILDS_ROUTE);
export const openGuild = (guildId: string) => openScreen(guildRoute(guildId));
export const openGuildCreation = () => openScreen('/guilds/create');
export const openGuildInvite = (inviteId: string) => openScreen(`/guilds/invite/${segment(inviteId)}`);
/**
 * The prefix and the id go through segment together, as one piece of the path.
 */
export const openGuildChat = (guildId: string) => openScreen(`/chat/${segment(`guild:${guildId}`)}`);

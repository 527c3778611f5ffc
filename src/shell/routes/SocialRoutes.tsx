import { type Pages, PagesRoute } from './PagesRoute';

/** Every page under "/social/". */
export const SOCIAL_PAGES: Pages = new Map([]);

/** Every page under "/guilds/"; "/guilds" itself has a route of its own. */
export const GUILD_PAGES: Pages = new Map([]);

export const SocialPageRoute = () => <PagesRoute pages={SOCIAL_PAGES} />;
export const GuildPageRoute = () => <PagesRoute pages={GUILD_PAGES} />;

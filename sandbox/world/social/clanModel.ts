export const CLAN_ICONS = ['moon', 'bolt', 'flame', 'compass', 'wolf', 'star'] as const;
export const CLAN_COLORS = ['purple', 'lime', 'blue', 'pink', 'orange'] as const;

/** What its owner chooses for a clan. */
export interface ClanLook {
  name: string;
  tag: string;
  icon: (typeof CLAN_ICONS)[number];
  color: (typeof CLAN_COLORS)[number];
}

const DAY_MS = 86_400_000;

/** The periods that a clan's total can be asked for, with their length. */
export const PERIODS = { '7d': 7 * DAY_MS, '30d': 30 * DAY_MS, all: Number.POSITIVE_INFINITY } as const;
export type Period = keyof typeof PERIODS;

/** Dollars made in each period; null without a trade. */
export type Profits = Record<Period, number | null>;

export interface Membership {
  userId: string;
  joinedAt: number;
  /** Former members leave what they brought the clan, as it stood then. */
  left?: { at: number; profits: Profits };
}

export interface Clan extends ClanLook {
  /** 24 hexadecimal digits in lower case. */
  id: string;
  ownerId: string;
  status: 'active' | 'suspended' | 'archived';
  /** Everybody who ever belonged, in the order in which they joined. */
  memberships: Membership[];
}

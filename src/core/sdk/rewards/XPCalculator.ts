import * as v from 'valibot';
import { KnownFigure, validItems } from '@/core/schemas';

export type XPAction = 'swap' | 'onramp' | 'offramp';

/** What each dollar earns, from `min` dollars up to, not including, `max`. */
const Tier = v.object({ min: KnownFigure, max: v.nullish(KnownFigure), xpPerDollar: KnownFigure });
type XPTier = v.InferOutput<typeof Tier>;

const Tiers = validItems(Tier);
export const XPConfig = v.object({
  /** The most that one action can earn. */
  capPerActionXp: KnownFigure,
  tiers: v.object({ swap: Tiers, onramp: Tiers, offramp: Tiers }),
});
export type XPConfig = v.InferOutput<typeof XPConfig>;

const sorted = (tiers: readonly XPTier[]) => [...tiers].sort((a, b) => a.min - b.min);

/** Estimates on the device what a swap, purchase or sale will earn. */
export class XPCalculator {
  private readonly config: XPConfig;

  /** Fails when the cap or one of the three tier lists is missing. */
  constructor({ capPerActionXp, tiers }: XPConfig) {
    if (!Number.isFinite(capPerActionXp)) throw new TypeError('The XP rules name no cap');
    const { swap, onramp, offramp } = tiers;
    this.config = {
      capPerActionXp,
      tiers: { swap: sorted(swap), onramp: sorted(onramp), offramp: sorted(offramp) },
    };
  }

  quote(action: XPAction, usdAmount: number): { xp: number; tier?: XPTier } {
    const { tiers, capPerActionXp } = this.config;
    if (!(usdAmount > 0) || !Object.hasOwn(tiers, action)) return { xp: 0 };
    const tier = tiers[action].find(({ min, max }) => min <= usdAmount && (max == null || usdAmount < max));
    if (!tier) return { xp: 0 };
    return { xp: Math.min(Math.floor(usdAmount * tier.xpPerDollar), capPerActionXp), tier };
  }

  getConfig(): XPConfig {
    return this.config;
  }
}

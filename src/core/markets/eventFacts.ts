import type { UnifiedEvent, UnifiedMarket } from '@/core/predictions/unifiedRecords';
import { pickFirstNumber } from './numbers';

/** "Bitcoin Up or Down - May 5, 3PM ET": a round of the up-or-down series. */
export function isUpOrDownEvent({ title }: Pick<UnifiedEvent, 'title'>): boolean {
  return /.\s+up\s+or\s+down\s+([-–]|on)\s+./i.test(title ?? '');
}

export function extractCategory({ tags, category }: UnifiedEvent): string {
  return tags?.find(Boolean) || category || 'General';
}

export function extractTagLabels({ tags }: UnifiedEvent): string[] {
  return [...new Set(tags?.filter(Boolean))];
}

export function extractImageUrl(event: UnifiedEvent, market?: UnifiedMarket): string | undefined {
  return event.imageUrl || market?.imageUrl || undefined;
}

/** The market's own liquidity first: that is what an order meets. */
export function extractLiquidity(event: UnifiedEvent, market?: UnifiedMarket): number | undefined {
  return pickFirstNumber(market?.liquidity, event.liquidity);
}

interface Volume {
  /** In dollars. */
  volume: number;
  /** Else it is of all time. */
  isOfLastDay: boolean;
}

/** The event's volume first: cards rank whole events. */
export function readVolume(event: UnifiedEvent, market?: UnifiedMarket): Volume {
  for (const record of [event, market]) {
    const ofLastDay = pickFirstNumber(record?.volume24h);
    const volume = ofLastDay ?? pickFirstNumber(record?.volume);
    if (volume !== undefined) return { volume, isOfLastDay: ofLastDay !== undefined };
  }
  return { volume: 0, isOfLastDay: false };
}

export const extractVolume = (event: UnifiedEvent, market?: UnifiedMarket): number =>
  readVolume(event, market).volume;

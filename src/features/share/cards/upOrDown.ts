import type { ShareRoute } from '@/frame/routes/shareRoutes';
import type { ShareCardUpOrDown } from './shareCard';

/** "Bitcoin Up or Down - June 5, 10AM ET", or "… on 5 minutes". Some titles have an "arch" before the asset. */
const ROUND_TITLE = /^(?:arch)?(.+?)\s+up\s+or\s+down(?:\s+[-–—]\s+|\s+on\s+)(.+)$/i;

const DIRECTIONS: ReadonlyMap<string | undefined, ShareCardUpOrDown['direction']> = new Map([
  ['up', 'Up'],
  ['down', 'Down'],
]);

/** Tells a round on an asset's price by its title; nothing for any other market. */
export function getShareCardUpOrDown(
  title: string | null | undefined,
  outcome: string | null | undefined,
  route: ShareRoute | null | undefined,
): ShareCardUpOrDown | undefined {
  const direction = DIRECTIONS.get(outcome?.trim().toLowerCase());
  const [, asset, roundLabel] = title?.trim().match(ROUND_TITLE) ?? [];
  if (route?.type === 'hip4' || !direction || !asset || !roundLabel) return undefined;
  const slug = route?.type === 'upOrDown' || route?.type === 'prediction' ? route.slug : undefined;
  return { asset: asset.trim(), direction, roundLabel: roundLabel.trim(), slug: slug || undefined };
}

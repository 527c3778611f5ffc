import type { ShareCardLeg } from '../../cards/shareCard';

/** "Lakers", "OVER" or "No: Lakers". */
export function getLegPick({ outcomeLabel, side, label = '' }: ShareCardLeg): string {
  if (outcomeLabel) return outcomeLabel;
  const pick = side?.toUpperCase() ?? '';
  if (pick === 'NO') return `No: ${label}`;
  return pick && pick !== 'YES' ? pick : label;
}

/** Two capitals in the place of a picture. */
export function getLegInitials(pick: string): string {
  const [word = ''] = pick
    .replace(/[^a-z0-9 ]/gi, '')
    .trim()
    .split(/ +/);
  return word.slice(0, 2).toUpperCase() || 'NV';
}

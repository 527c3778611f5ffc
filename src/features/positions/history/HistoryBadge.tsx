import type { ReactNode } from 'react';
import { Badge, type BadgeProps } from '@/ui/badge/Badge';

type HistoryBadgeTone = 'success' | 'error' | 'warning' | 'primary' | 'neutral';

interface HistoryBadgeProps {
  label?: string | null;
  tone?: HistoryBadgeTone;
  size?: BadgeProps['size'];
  icon?: ReactNode;
}

/** A short word beside a position, such as its outcome. Draws nothing without one. */
export function HistoryBadge({ label, tone = 'neutral', size = 'sm', icon }: HistoryBadgeProps) {
  const text = label?.trim();
  return text ? <Badge text={text} variant={tone} size={size} icon={icon} /> : null;
}

export function getSideBadgeTone(side: string | null | undefined): HistoryBadgeTone {
  const word = side?.trim().toLowerCase();
  if (word === 'buy') return 'success';
  return word === 'sell' ? 'error' : 'neutral';
}

/** Only the plain Yes and No have a colour; a team or a candidate is neither good nor bad. */
export function getOutcomeBadgeTone(outcome: string | null | undefined): HistoryBadgeTone {
  const word = outcome?.trim().toUpperCase();
  if (word === 'YES') return 'success';
  return word === 'NO' ? 'error' : 'neutral';
}

import { formatEtClock, formatEtDate } from '@/core/markets/texts/timeTexts';
import { serverNow } from '@/core/serverClock';
import type { ShareCardModel, ShareCardRound, ShareCardTone, ShareCardUpOrDown } from '../../cards/shareCard';

export interface Verdict {
  label: string;
  tone: ShareCardTone;
}

/** What came of a pick; of a trade, what was done. */
export function getUpOrDownVerdict(
  card: Pick<ShareCardModel, 'kind' | 'event' | 'statusLabel'>,
  { round, direction }: Pick<ShareCardUpOrDown, 'round' | 'direction'>,
  now = serverNow(),
): Verdict {
  if (card.kind !== 'prediction-position') return { label: card.event?.status ?? 'Call', tone: 'neutral' };
  const timeLeftMs = round ? round.endTimeMs - now : 0;
  // Nobody has won yet: the shares were sold before the end.
  if (card.event?.status === 'Closed' && !round?.outcome && timeLeftMs > 0) {
    return { label: 'Sold early', tone: 'neutral' };
  }
  // How the round ended counts for more than what was known when the card was made.
  const result = round?.outcome ? (round.outcome === direction ? 'Won' : 'Lost') : card.statusLabel;
  if (result === 'Won') return { label: 'Called it', tone: 'up' };
  if (result === 'Lost') return { label: 'Missed', tone: 'down' };
  return { label: describeTimeLeft(timeLeftMs), tone: 'neutral' };
}

function describeTimeLeft(timeLeftMs: number): string {
  if (timeLeftMs <= 0) return 'Live';
  const minutes = Math.floor(timeLeftMs / 60_000);
  if (minutes >= 60) return `Live · ${Math.floor(minutes / 60)}h ${minutes % 60}m left`;
  const seconds = Math.floor((timeLeftMs % 60_000) / 1000);
  return `Live · ${minutes}:${String(seconds).padStart(2, '0')} left`;
}

type Span = Pick<ShareCardRound, 'startTimeMs' | 'endTimeMs'>;

/** "15M", "4H", "1D". */
export function getRoundTimeframeLabel({ startTimeMs, endTimeMs }: Span): string | undefined {
  const minutes = Math.round((endTimeMs - startTimeMs) / 60_000);
  if (!(minutes > 0)) return undefined;
  if (minutes < 60) return `${minutes}M`;
  return minutes < 1440 ? `${Math.round(minutes / 60)}H` : `${Math.round(minutes / 1440)}D`;
}

/** "9:30 AM" in New York. */
export const formatRoundClock = (timeMs: number): string => formatEtClock(timeMs, 'en') ?? '';

/** "Jun 5 · 9:30 AM–9:45 AM ET". */
export const getRoundWindowLabel = ({ startTimeMs, endTimeMs }: Span): string =>
  `${formatEtDate(startTimeMs, 'en')} · ${formatRoundClock(startTimeMs)}–${formatRoundClock(endTimeMs)} ET`;

/** How the round stands, and whose price decides it. */
export function getRoundStateLabel(round: ShareCardRound | undefined): string {
  if (!round) return 'The call';
  const { outcome, sourceLabel } = round;
  return outcome ? `${outcome} won, says ${sourceLabel}` : `Price by ${sourceLabel}`;
}

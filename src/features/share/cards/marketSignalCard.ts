import { formatVolume } from '@/core/assets/formatters/values';
import { isFiniteNumber } from '@/core/records';
import type { ShareRoute } from '@/frame/routes/shareRoutes';
import { clampProbability } from '../shareFormat';
import { chooseRoute, withFactoryOptions } from './cardRules';
import type {
  ShareCardFigure,
  ShareCardMarketSignal,
  ShareCardModel,
  ShareCardOptions,
  ShareCardOutcome,
} from './shareCard';

export interface MarketSignalShareInput {
  slug?: string | null;
  question: string;
  imageUrl?: string | null;
  category?: string | null;
  /** The market's own word. */
  status?: string | null;
  /** A date's text, as is `resolvedAt`. */
  closesAt?: string | null;
  resolvedAt?: string | null;
  /** In dollars. */
  volume?: number | null;
  isMultiOutcome?: boolean;
  outcomes: readonly { label?: string | null; probability?: number | null; tokenId?: string | null }[];
  /** What the sender holds. */
  stance?: { outcome: string; entryPrice?: number | null } | null;
  sportsGameId?: string;
  route?: ShareRoute;
  shareUrl?: string;
}

type Status = ShareCardMarketSignal['status'];

const STATUSES: ReadonlyMap<string | null | undefined, Status> = new Map([
  ['resolved', 'resolved'],
  ['closed', 'closed'],
  ['awaiting_resolution', 'pending'],
]);

/** Outcomes that fit on a card. */
const MOST_OUTCOMES = { binary: 2, multi: 4 };

/** What the crowd thinks of a market, or how it ended. */
export function createMarketSignalShareCard(
  input: MarketSignalShareInput,
  options?: ShareCardOptions,
): ShareCardModel {
  const { question } = input;
  const signal = createSignal(input);
  const { status, winner, stance, outcomes } = signal;
  const summary = summarize(signal);
  const eyebrow = getEyebrow(input);
  const card: ShareCardModel = {
    kind: 'market-signal',
    template: 'market-signal',
    productLabel: 'Markets',
    headline: winner ? 'Market resolved' : 'Market signal',
    title: question,
    subtitle: eyebrow || undefined,
    imageUrl: input.imageUrl || undefined,
    iconText: 'PM',
    backgroundImage: 'predictionProfit',
    statusLabel: status === 'live' ? 'Live' : undefined,
    hero: getHero(outcomes[0], winner),
    metrics: [],
    marketSignal: signal,
    sportsGameId: input.sportsGameId,
    route: chooseRoute(options, input),
    shareUrl: input.shareUrl,
    messageTitle: question,
    messageBody: stance ? `I'm on ${stance.outcome} on Nuvra. ${summary ?? ''}`.trim() : summary,
    hashtags: ['Nuvra', 'Predictions'],
  };
  return withFactoryOptions(card, options);
}

function createSignal(input: MarketSignalShareInput): ShareCardMarketSignal {
  const valid = input.outcomes.flatMap(readOutcome).sort((one, other) => other.probability - one.probability);
  const presentation = input.isMultiOutcome || valid.length > 2 ? 'multi' : 'binary';
  const outcomes = valid.slice(0, MOST_OUTCOMES[presentation]);
  const [lead] = outcomes;
  const status = STATUSES.get(input.status) ?? 'live';
  const resolvedOn = formatDate(input.resolvedAt);
  // A market can also be settled in equal parts: then nobody has won.
  const hasWinner = status === 'resolved' && lead !== undefined && lead.probability > 0.5;
  return {
    status,
    statusLabel: getStatusLabel(status, formatDate(input.closesAt), resolvedOn),
    eyebrow: getEyebrow(input) || 'PREDICTION MARKET',
    presentation,
    outcomes,
    totalOutcomes: valid.length,
    leadTokenId: lead?.tokenId,
    winner: hasWinner ? lead.label : undefined,
    resolvedLabel: resolvedOn && `Resolved ${resolvedOn}`,
    stance: status === 'live' ? readStance(input.stance) : undefined,
  };
}

function readOutcome({
  label,
  probability,
  tokenId,
}: MarketSignalShareInput['outcomes'][number]): ShareCardOutcome[] {
  if (!label?.trim() || !isFiniteNumber(probability)) return [];
  return [{ label, probability: clampProbability(probability), tokenId: tokenId || undefined }];
}

function readStance(stance: MarketSignalShareInput['stance']): ShareCardMarketSignal['stance'] {
  if (!stance || !isFiniteNumber(stance.entryPrice)) return undefined;
  const { outcome, entryPrice } = stance;
  return entryPrice >= 0 && entryPrice <= 1 ? { outcome, entryPrice } : undefined;
}

/** "Jun 5, 2026". */
function formatDate(text: string | null | undefined): string | undefined {
  const date = new Date(text || Number.NaN);
  if (Number.isNaN(date.getTime())) return undefined;
  return date.toLocaleDateString('en-US', { month: 'short', day: 'numeric', year: 'numeric' });
}

function getStatusLabel(status: Status, closesOn?: string, resolvedOn?: string): string {
  const withDate = (label: string, date?: string) => (date ? `${label}${date.toUpperCase()}` : undefined);
  if (status === 'resolved') return withDate('RESOLVED · ', resolvedOn) ?? 'RESOLVED';
  if (status === 'live') return withDate('LIVE · ENDS ', closesOn) ?? 'LIVE';
  return status === 'closed' ? 'CLOSED' : 'AWAITING RESOLUTION';
}

/** "SPORTS · $1.20M TRADED"; empty when neither is known. */
function getEyebrow({ category, volume }: MarketSignalShareInput): string {
  const traded = isFiniteNumber(volume) && volume > 0 ? `${formatVolume(volume)} TRADED` : undefined;
  return [category?.trim().toUpperCase(), traded].filter(Boolean).join(' · ');
}

const formatChance = (probability: number): string => `${Math.round(probability * 100)}%`;

function getHero(lead: ShareCardOutcome | undefined, winner: string | undefined): ShareCardFigure {
  if (winner) return { value: winner, label: 'Final outcome', tone: 'neutral' };
  return { value: lead ? formatChance(lead.probability) : '—', label: lead?.label ?? '', tone: 'neutral' };
}

/** The crowd has nothing more to say about a market that is settled. */
function summarize({ status, winner, outcomes: [lead] }: ShareCardMarketSignal): string | undefined {
  if (winner) return `Resolved ${winner}.`;
  if (!lead || status === 'resolved') return undefined;
  return `The crowd says ${lead.label} ${formatChance(lead.probability)}.`;
}

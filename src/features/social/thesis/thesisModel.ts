import type { SocialPost, SocialThesisType } from '@/core/social/records/postRecords';
import type {
  ExecutionThesisContext,
  MarketThesisContext,
  SocialThesisPublishRequest,
} from '@/core/social/records/thesisRecords';

/** What a thesis is about, as the backend confirmed it. */
export interface ThesisSubject {
  source: SocialThesisPublishRequest['source'];
  market: NonNullable<MarketThesisContext['market']>;
  /** The trade behind it, which fixes the side. */
  trade?: NonNullable<ExecutionThesisContext['thesis']>;
  /** What the person holds in the market, and may attach. */
  position: MarketThesisContext['position'];
}

type ThesisContext = ExecutionThesisContext | MarketThesisContext;

const isOfTrade = (context: ThesisContext): context is ExecutionThesisContext => 'thesis' in context;

/** Undefined unless the context is ready and whole: nothing can be published without all of it. */
export function readThesisSubject(context: ThesisContext | undefined): ThesisSubject | undefined {
  const { state, market, position = null } = context ?? {};
  if (!context || state !== 'ready' || !market?.conditionId) return undefined;
  if (!isOfTrade(context)) {
    return { source: { kind: 'market', conditionId: market.conditionId }, market, position };
  }
  const { source, thesis: trade } = context;
  if (!source || !trade) return undefined;
  return { source: { kind: 'executed_trade', contextId: source.contextId }, market, trade, position };
}

export type ThesisComposerState =
  'loading' | 'pending' | 'ready' | 'already_published' | 'blocked' | 'error' | 'unavailable';

/** Where a composer stands before there is a form. `canAsk` is false when there is nothing or nobody to ask for. */
export function getComposerState(
  canAsk: boolean,
  { data, isError }: { data?: ThesisContext; isError: boolean },
): ThesisComposerState {
  if (!canAsk) return 'unavailable';
  if (!data) return isError ? 'error' : 'loading';
  switch (data.state) {
    case 'ready':
      return readThesisSubject(data) ? 'ready' : 'unavailable';
    case 'pending':
      // Nobody hears of the confirmation while the backend can't be asked.
      return isError ? 'error' : 'pending';
    case 'already_published':
    case 'blocked':
      return data.state;
    default:
      return 'unavailable';
  }
}

/** What the person has filled in. */
export interface ThesisDraft {
  /** Chosen for a market only. */
  thesisType?: SocialThesisType;
  commentary: string;
  isPrivate: boolean;
  hasPosition: boolean;
}

export const EMPTY_THESIS_DRAFT: ThesisDraft = { commentary: '', isPrivate: false, hasPosition: false };

export const getThesisType = ({ trade }: ThesisSubject, draft: ThesisDraft): SocialThesisType | undefined =>
  trade?.type ?? draft.thesisType;

/** Undefined until a type is chosen. */
export function buildPublishRequest(
  { source, position }: ThesisSubject,
  { thesisType, commentary, isPrivate, hasPosition }: ThesisDraft,
  idempotencyKey: string,
): SocialThesisPublishRequest | undefined {
  const content = {
    commentary: commentary.trim() || null,
    visibility: isPrivate ? 'private' : 'public',
    ...(hasPosition && position && { positionRef: position.positionRef }),
    consent: true,
    idempotencyKey,
  } as const;
  if (source.kind === 'executed_trade') return { source, ...content };
  return thesisType && { source, thesisType, ...content };
}

/** Whether a post says what somebody has just asked to publish. */
export function isPostAsRequested(post: SocialPost, request: SocialThesisPublishRequest): boolean {
  return (
    post.visibility === request.visibility &&
    (post.commentary?.trim() ?? '') === (request.commentary ?? '') &&
    (!('thesisType' in request) || post.thesisType === request.thesisType) &&
    (post.positionAttachment !== null) === (request.positionRef !== undefined)
  );
}

import { formatPriceCents } from '@/core/figures';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import type { SocialThesisType } from '@/core/social/records/postRecords';
import type { ThesisSource } from '@/frame/routes/thesisSessions';
import { t } from '@/ui/language';
import type { ThesisComposerState, ThesisDraft, ThesisSubject } from './thesisModel';

interface ThesisChoice {
  type: SocialThesisType;
  label: string;
  detail: string;
}

export function getThesisChoices(): ThesisChoice[] {
  const call = t('social.thesis.type.call', 'A directional call');
  return [
    { type: 'leaning_yes', label: t('social.thesis.type.leaning_yes', 'Leaning Yes'), detail: call },
    { type: 'leaning_no', label: t('social.thesis.type.leaning_no', 'Leaning No'), detail: call },
    {
      type: 'context_only',
      label: t('social.thesis.type.context_only', 'Context only'),
      detail: t('social.thesis.type.context', 'Shared as context, never scored as a call'),
    },
  ];
}

/** What was traded, such as "Yes at 63¢". */
export function describeThesisTrade({
  outcomeLabel,
  entryPrice,
}: {
  outcomeLabel: string;
  entryPrice: number | null;
}): string {
  const outcome = sayOutcome(outcomeLabel, t);
  if (entryPrice === null || !Number.isFinite(entryPrice)) return outcome;
  return t('social.thesis.trade', '{{outcome}} at {{price}}', {
    outcome,
    price: formatPriceCents(entryPrice),
  });
}

interface StateTexts {
  title: string;
  body: string;
}

/** What the screen says while there is no form. */
export function getStateTexts(
  state: Exclude<ThesisComposerState, 'ready'>,
  source: ThesisSource | undefined,
): StateTexts {
  switch (state) {
    case 'loading':
    case 'pending':
      return {
        title:
          state === 'pending'
            ? t('social.thesis.confirming', 'Confirming your trade')
            : t('social.thesis.preparing', 'Preparing thesis'),
        body: getWaitingText(source),
      };
    case 'already_published':
      return {
        title: t('social.thesis.exists', 'You’ve shared this already'),
        body: t('social.thesis.existsLine', 'Open your post to change its note or who sees it.'),
      };
    case 'blocked':
      return {
        title: t('social.thesis.blocked', 'No theses on this market'),
        body: t('social.thesis.blockedLine', 'It has closed, or ends too soon for anybody to read why.'),
      };
    case 'error':
      return {
        title: t('social.thesis.failed', 'We couldn’t prepare your thesis'),
        body: t('social.thesis.failedLine', 'Check your connection and try again.'),
      };
    case 'unavailable':
      return getUnavailableTexts(source);
  }
}

function getWaitingText(source: ThesisSource | undefined): string {
  const trade = source?.kind === 'executed_trade' ? source.optimistic : undefined;
  if (trade) return `${describeThesisTrade(trade.thesis)}\n${trade.market.title}`;
  return t('social.thesis.moment', 'This takes a moment.');
}

function getUnavailableTexts(source: ThesisSource | undefined): StateTexts {
  if (!source) {
    return {
      title: t('social.thesis.expired', 'This thesis has expired'),
      body: t('social.thesis.expiredLine', 'Start again from your trade or from the market.'),
    };
  }
  if (source.kind === 'market') {
    return {
      title: t('social.thesis.noMarket', 'This market takes no theses'),
      body: t('social.thesis.noMarketLine', 'You can write about any open Polymarket market.'),
    };
  }
  return {
    title: t('social.thesis.noTrade', 'No trade to write about'),
    body: t(
      'social.thesis.noTradeLine',
      'Only filled orders can be shared. A new one may need a moment to show up.',
    ),
  };
}

/** What publishing reveals, and to whom. */
export function getConsentText({ trade }: ThesisSubject, { isPrivate }: ThesisDraft): string {
  if (isPrivate) {
    return t('social.thesis.consent.private', 'Only you will see it. You can make it public at any time.');
  }
  return trade
    ? t(
        'social.thesis.consent.trade',
        'By publishing, you agree to show your name, this trade and your note to everybody. You can make them private at any time.',
      )
    : t(
        'social.thesis.consent.market',
        'By publishing, you agree to show your name and this thesis to everybody. You can make it private at any time.',
      );
}

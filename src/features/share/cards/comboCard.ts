import type { ShareRoute } from '@/frame/routes/shareRoutes';
import { t } from '@/ui/language';
import { getPredictionProfitShareBackground, type ShareCardBackground } from './backgrounds';
import { listMetrics, withFactoryOptions } from './cardRules';
import type { ShareCardLeg, ShareCardModel, ShareCardOptions } from './shareCard';

/** Amounts are texts, ready to be drawn. */
export interface ComboShareInput {
  title: string;
  legs: readonly ShareCardLeg[];
  stake?: string;
  estimatedReturn?: string;
  estimatedReturnLabel?: string;
  payoffLabel?: string;
  odds?: string;
  route?: ShareRoute;
  shareUrl?: string;
  backgroundImage?: ShareCardBackground;
}

/** How a slip writes that there is nothing. */
const NOTHING = ['', '-', '$0.00'];

function readAmount(text: string | undefined): string | undefined {
  const amount = text?.trim() ?? '';
  return NOTHING.includes(amount) ? undefined : amount;
}

/** A combo, placed or still being built. */
export function createComboShareCard(input: ComboShareInput, options?: ShareCardOptions): ShareCardModel {
  const { title, legs, payoffLabel, route, shareUrl } = input;
  const stake = readAmount(input.stake);
  const payout = stake && readAmount(input.estimatedReturn);
  const payoutLabel = input.estimatedReturnLabel || 'To win';
  const odds = readAmount(input.odds);
  const card: ShareCardModel = {
    kind: 'combo-slip',
    template: 'combo-slip',
    productLabel: 'Combos',
    headline: 'Combo slip',
    title,
    subtitle: `${legs.length} legs selected`,
    iconText: 'CB',
    backgroundImage: input.backgroundImage ?? getPredictionProfitShareBackground(),
    statusLabel: 'Slip',
    hero: {
      value: `${legs.length} pick combo`,
      label: odds ? `Estimated odds ${odds}` : 'Combo build',
      tone: 'neutral',
    },
    primaryPill: stake && `Stake ${stake}`,
    secondaryPill: payout && `${payoutLabel} ${payout}`,
    secondaryPillPrivate: Boolean(stake),
    metrics: listMetrics(['Stake', stake, 'private'], [payoutLabel, payout, 'private']),
    legs,
    comboSummary: { stake, payout, payoutLabel, payoffLabel, odds },
    route,
    shareUrl,
    privacyToggleLabel: t('share.card.hideStake', 'Hide stake'),
    messageTitle: 'My Nuvra combo slip',
    messageBody: `${legs.length} legs on Nuvra.`,
    hashtags: ['Nuvra', 'Combos'],
  };
  return withFactoryOptions(card, options);
}

import { t } from '@/ui/language';

/** What the figures of a trader's card mean, for the sheet that explains them. */

export const getConfidenceInfo = () => ({
  title: t('trader.info.confidence.title', 'Confidence'),
  summary: t('trader.info.confidence.summary', "How statistically reliable the trader's edge looks."),
  description: t(
    'trader.info.confidence.description',
    "Confidence estimates how reliable the trader's observed edge is based on trade sample size, consistency, and Bayesian uncertainty. Higher confidence means the model is less likely to be fooled by a short lucky streak.",
  ),
  bullets: [
    t('trader.info.confidence.high', 'High confidence usually means more data and more stable results.'),
    t('trader.info.confidence.low', 'Low confidence means the edge may still be noisy or unproven.'),
    t(
      'trader.info.confidence.reliability',
      'Confidence is about reliability of the signal, not guaranteed future profit.',
    ),
  ],
  note: t(
    'trader.info.confidence.note',
    'A trader can have a high win rate but still low confidence if the sample is small or unstable.',
  ),
});

export const getEvPerTradeInfo = () => ({
  title: t('trader.info.evPerTrade.title', 'EV/Trade'),
  summary: t('trader.info.evPerTrade.summary', 'Expected edge per trade from historical Bayesian scoring.'),
  description: t(
    'trader.info.evPerTrade.description',
    "EV/Trade estimates the trader's average edge per trade from historical outcomes. It is useful for comparing traders, but it is not guaranteed future profit if you copy them.",
  ),
  bullets: [
    t(
      'trader.info.evPerTrade.positive',
      'Positive EV suggests the trader has shown positive edge on average.',
    ),
    t('trader.info.evPerTrade.negative', 'Negative EV suggests the trader has destroyed value on average.'),
    t(
      'trader.info.evPerTrade.copying',
      'Your copy result can differ because of timing, sizing, slippage, and changing market conditions.',
    ),
  ],
  note: t('trader.info.evPerTrade.note', 'Use EV/Trade as a decision signal, not as guaranteed profit.'),
});

export const getHistoricalEdgeInfo = () => ({
  title: t('trader.info.historicalEdge.title', 'Historical Edge'),
  summary: t('trader.info.historicalEdge.summary', 'Average historical edge per tracked trade.'),
  description: t(
    'trader.info.historicalEdge.description',
    'Historical Edge shows EV/Trade when capital multiple data is not available. It is based on historical outcomes and Bayesian scoring, not a projected copy-trading profit.',
  ),
  bullets: [
    t(
      'trader.info.historicalEdge.positive',
      'Positive edge means the trader has historically shown positive expected value per trade.',
    ),
    t(
      'trader.info.historicalEdge.negative',
      'Negative edge means the trader has historically destroyed value per trade.',
    ),
    t(
      'trader.info.historicalEdge.copying',
      'Your actual copy result can differ because of timing, sizing, slippage, and market changes.',
    ),
    t(
      'trader.info.historicalEdge.signal',
      'Use it as a directional signal, not as a promise of future profit.',
    ),
  ],
  note: t(
    'trader.info.historicalEdge.note',
    'Historical edge is a comparison signal, not a guaranteed outcome.',
  ),
});

export const getCapitalMultipleInfo = () => ({
  title: t('trader.info.capitalMultiple.title', 'Capital Multiple'),
  summary: t('trader.info.capitalMultiple.summary', 'Historical growth from deposited or deployed capital.'),
  description: t(
    'trader.info.capitalMultiple.description',
    "Capital multiple compares the trader's current historical result against their deposited or deployed capital. It is a cleaner copy-trading signal than projected EV when capital data is available.",
  ),
  bullets: [
    t('trader.info.capitalMultiple.above', 'Values above 1x mean the trader has historically grown capital.'),
    t(
      'trader.info.capitalMultiple.changes',
      'It is based on historical data and can change as new trades settle.',
    ),
    t(
      'trader.info.capitalMultiple.copying',
      'Your copy result can differ because of timing, sizing, liquidity, and fees.',
    ),
  ],
  note: t(
    'trader.info.capitalMultiple.note',
    'Use capital multiple as historical proof, not as guaranteed future profit.',
  ),
});

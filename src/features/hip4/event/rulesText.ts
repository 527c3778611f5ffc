import type { Hip4Event, Hip4OutcomeMarket } from '@/core/hyperliquid/catalog/hip4Event';
import { parseHip4Description } from '@/core/hyperliquid/outcomes/descriptions';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import { t } from '@/ui/language';
import {
  formatHip4Expiry,
  formatHip4Level,
  getHip4PriceMarket,
  hip4UnderlyingLabel,
} from '../prices/priceMarket';

/** What decides an event, in words. */
export function getRulesText(event: Hip4Event, market: Hip4OutcomeMarket | undefined): string {
  return (
    readProse(event.description) ||
    readProse(market?.description) ||
    describePriceRule(event) ||
    t('hip4.rules.venue', 'Hyperliquid settles this market by its own rules.')
  );
}

/** Descriptions can be fields ("class:priceBinary|…") in place of words, or end in some ("metadata=…"). */
function readProse(description: string | undefined): string {
  const words = (description ?? '').split('metadata=')[0]?.trim() ?? '';
  return parseHip4Description(words)?.class || /^index:\d+$/.test(words) ? '' : words;
}

/** The rule that all markets on a price share, with this one's figures. */
export function describePriceRule(event: Hip4Event): string | undefined {
  const price = getHip4PriceMarket(event);
  if (!price) return undefined;
  const { kind, underlying, targets, endTime } = price;
  const words = {
    symbol: hip4UnderlyingLabel(underlying),
    target: formatHip4Level(targets[0] ?? 0),
    highest: formatHip4Level(targets.at(-1) ?? 0),
    time: formatHip4Expiry(endTime),
    yes: sayOutcome(event.markets[0]?.sideNames[0] ?? '', t),
  };
  if (kind === 'touch') {
    return t('hip4.rules.touch', '{{yes}} pays $1 if {{symbol}} reaches {{target}} by {{time}}.', words);
  }
  if (kind === 'at-expiry') {
    return t('hip4.rules.above', '{{yes}} pays $1 if {{symbol}} is above {{target}} on {{time}}.', words);
  }
  return event.markets.length > 1
    ? t('hip4.rules.ranges', 'The range that {{symbol}} is in on {{time}} pays $1.', words)
    : t(
        'hip4.rules.between',
        '{{yes}} pays from $0 at {{target}} to $1 at {{highest}}, by where {{symbol}} is on {{time}}.',
        words,
      );
}

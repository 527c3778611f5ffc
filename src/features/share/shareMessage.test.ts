/*
 * Pins down the link and the text that go out with a shared card, and which cards hold private
 * figures. Links and messages start from one small card with a few fields changed per row, so a
 * row shows what those fields do. The privacy table takes its cards from the real builders
 * instead, because it depends on the fields that they fill in.
 */
import { env } from '@/core/sdk/environment';
import { createComboShareCard } from './cards/comboCard';
import { createMarketSignalShareCard } from './cards/marketSignalCard';
import { createPredictionPositionShareCard } from './cards/positionCard';
import { createPredictionRecordShareCard } from './cards/recordCard';
import type { ShareCardModel } from './cards/shareCard';
import { createSocialProfileShareCard } from './cards/socialProfileCard';
import { createSocialTradeShareCard } from './cards/socialTradeCard';
import { createPredictionTradeShareCard } from './cards/tradeCard';
import {
  buildShareCardMessage,
  buildShareCardUrl,
  type ShareMessageVariant,
  shareCardHasSensitiveData,
} from './shareMessage';

/**
 * The hero's label is empty, so the figure stands alone in a message; the row with a label gets
 * "Return: +50%".
 */
const card: ShareCardModel = { kind: 'prediction-position', hero: { value: '+50%', label: '', tone: 'up' } };
const utm = 'utm_source=share_card&utm_medium=social&utm_campaign=share_card_v1';
const kind = 'share_type=prediction-position';

// The third column is the caller's code, the last what follows WEB_DOMAIN. The card's own 'OWN'
// goes before 'XYZ', while an empty referralCode lets 'X Z' through, escaped. An empty campaign
// drops utm_campaign and does not fall back to the route's 'old'. The links to a clan and to the
// markets carry no parameters. Parameters go in before the first #, so a ? behind it stays part of
// the fragment.
test.each<[string, Partial<ShareCardModel>, string | undefined, string]>([
  [
    'its route',
    { route: { type: 'prediction', slug: 'abc' } },
    'XYZ',
    `/prediction/abc?ref=XYZ&${kind}&${utm}`,
  ],
  [
    'its own tracking over that of its route',
    {
      route: { type: 'hip4', eventId: 'e', outcomeId: 7, utmCampaign: 'old', shareId: 'old' },
      referralCode: 'OWN',
      shareId: '0x1',
      campaign: '',
    },
    'XYZ',
    `/hip4/e?outcomeId=7&ref=OWN&${kind}&share_id=0x1&utm_source=share_card&utm_medium=social`,
  ],
  ['a clan', { route: { type: 'guild', guildId: 'g' } }, 'XYZ', '/guilds/g'],
  ['an invitation', { referralCode: '' }, 'X Z', `/invite/X%20Z?ref=X%20Z&${kind}&${utm}`],
  ['the markets', { referralCode: '' }, undefined, '/predictions'],
  ['a query', { shareUrl: `${env.WEB_DOMAIN}/x?a=1#top#2` }, undefined, `/x?a=1&${kind}&${utm}#top#2`],
  ['a place', { shareUrl: `${env.WEB_DOMAIN}/x#a?b` }, 'XYZ', `/x?ref=XYZ&${kind}&${utm}#a?b`],
])('the link leads to %s', (_name, changes, code, link) => {
  expect(buildShareCardUrl({ ...card, ...changes }, code)).toBe(env.WEB_DOMAIN + link);
});

/** As a market's card is: its question is all the name it has. */
const named = { messageTitle: 'Will it?', title: 'Will it?', messageBody: 'Yes leads.' };

// A messageTitle takes the place of the headline, and a title that equals the first line is not
// printed twice. Without a messageBody, generic and twitter ask the reader to open the card.
// Twitter adds a missing # to a hashtag and has a default one for cards without any; its link
// comes last. Instagram gets neither the body nor the link. Empty strings stand for blank lines.
test.each<[ShareMessageVariant, Partial<ShareCardModel>, string[]]>([
  ['generic', {}, ['+50%', 'Open this Nuvra card:', 'URL']],
  [
    'generic',
    { messageTitle: 'Mine', headline: 'No', title: 'Will it?', hero: { ...card.hero, label: 'Return' } },
    ['Mine', 'Will it?', 'Return: +50%', 'Open this Nuvra card:', 'URL'],
  ],
  [
    'twitter',
    { headline: 'Mine', title: 'Will it?', messageBody: 'Picked Yes.', hashtags: ['#Combos', 'Nuvra'] },
    ['Mine', 'Will it?', '+50%', 'Picked Yes.', '', '#Combos #Nuvra', '', 'URL'],
  ],
  [
    'twitter',
    { headline: 'Mine' },
    ['Mine', '+50%', 'Open this Nuvra card:', 'URL', '', '#Nuvra', '', 'URL'],
  ],
  ['instagram', { headline: 'Mine', title: 'Will it?' }, ['Mine', 'Will it?', '+50%', '', '@nuvra_app']],
  ['generic', named, ['Will it?', '+50%', 'Yes leads.', 'Open this Nuvra card:', 'URL']],
  ['twitter', named, ['Will it?', '+50%', 'Yes leads.', '', '#Nuvra', '', 'URL']],
  ['instagram', named, ['Will it?', '+50%', '', '@nuvra_app']],
])('%s message %#', (variant, changes, lines) => {
  expect(buildShareCardMessage({ ...card, ...changes }, 'URL', variant)).toBe(lines.join('\n'));
});

/**
 * The pattern at the end looks for these very numbers: 71 shares, 28.4 invested (71 × 0.4) and a
 * profit of 35.5 (63.9 − 28.4). Whoever changes one here has to change the pattern too, or it no
 * longer catches a leak.
 */
const position = { question: 'Will it rain?', outcome: 'Yes', shares: 71, avgPrice: 0.4, invested: 28.4 };
const combo = { title: 'Two', legs: [{}, {}], estimatedReturn: '$91.00' };
const record = { range: '30d', calls: 4, wins: 3, currentStreak: 0 } as const;

// The last column says whether the card has something to hide. A trade without a size and a combo
// whose stake is '-' have nothing. A record counts from a realized profit of 1, not at 0.99, and a
// market's volume of 5000 does not count.
test.each<[string, ShareCardModel, boolean]>([
  [
    'position',
    createPredictionPositionShareCard({ ...position, value: 63.9, pnl: 35.5, pnlPercent: 125 }),
    true,
  ],
  ['trade', createPredictionTradeShareCard({ title: 'Will it?', price: 0.4, size: 71 }), true],
  ['trade without a size', createPredictionTradeShareCard({ title: 'Will it?', price: 0.4 }), false],
  ['combo', createComboShareCard({ ...combo, stake: '$28.40' }), true],
  ['combo without a stake', createComboShareCard({ ...combo, stake: '-' }), false],
  ['record of a dollar', createPredictionRecordShareCard({ ...record, realizedPnl: 1 }), true],
  ['record of less', createPredictionRecordShareCard({ ...record, realizedPnl: 0.99 }), false],
  [
    'post',
    createSocialTradeShareCard({ authorName: 'Ann', marketTitle: 'Will it?', outcome: 'Yes', price: 0.4 }),
    false,
  ],
  [
    'profile',
    createSocialProfileShareCard({
      displayName: 'Ann',
      publicTrades: 1,
      followers: 2,
      following: 3,
      tails: 4,
    }),
    false,
  ],
  ['market', createMarketSignalShareCard({ question: 'Will it?', volume: 5000, outcomes: [] }), false],
])('%s: what is private can be hidden, and is never put into words', (_name, shared, isSensitive) => {
  expect(shareCardHasSensitiveData(shared)).toBe(isSensitive);
  for (const variant of ['generic', 'twitter', 'instagram'] as const) {
    const message = buildShareCardMessage(shared, 'URL', variant);
    // Refusing the dollar sign catches amounts that the listed numbers miss, such as the combo's
    // $91.00. `undefined` and NaN would come from optional fields that were left out. Percentages
    // may appear, so 125 is not in the pattern.
    expect(message).not.toMatch(/\$|71|28\.4|35\.5|undefined|NaN/);
  }
});

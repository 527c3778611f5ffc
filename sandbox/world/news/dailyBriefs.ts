/*
 * Turns the written issue plans into dated briefs, one list per sandbox. toBrief copies a plan's
 * texts, derives ids from its slug and fills the lead metric with a market price read while the
 * list is made. findBrief searches that same list, so both views of an issue agree.
 */
import { digest } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { withGaps } from '../gaps.ts';
import { needMarket } from '../markets/marketViews.ts';
import { findEvent, quoteOf } from '../markets/world.ts';
import { ISSUES, type IssuePlan } from './issues.ts';

const DAY = 86_400_000;

/** An issue of the daily brief, as the backend publishes it. */
export interface Brief {
  id: string;
  slug: string;
  publishedAt: string;
  readTimeMinutes?: number;
  preview: boolean;
  headline: string;
  dek: string;
  leadMetric: { value: string; label: string } | null;
  stories: {
    id: string;
    title: string;
    items: { id: string; text: string; inlineLinks?: { id: string; label: string; route: string }[] }[];
  }[];
}

/** Every issue, the newest first: the one of tomorrow as a preview, then one for each day. */
export const dailyBriefs = defineState((sandbox): Brief[] => {
  // Rounds down to midnight in UTC, whatever the local time zone.
  const midnight = Math.floor(sandbox.now() / DAY) * DAY;
  // Position sets the date: index 0 gives one day ahead, 1 gives today and 2 gives yesterday.
  return ISSUES.map((plan, index) => toBrief(sandbox, plan, midnight + (1 - index) * DAY, index === 0));
});

export const findBrief = (sandbox: Sandbox, slug: string): Brief | undefined =>
  dailyBriefs(sandbox).find((brief) => brief.slug === slug);

function toBrief(sandbox: Sandbox, plan: IssuePlan, publishedAt: number, preview: boolean): Brief {
  const { slug, headline, dek, metric, stories } = plan;
  const event = findEvent(sandbox, metric.event);
  // The metric may name an event or a single market: without an event, or with one that has no
  // markets, the same text is looked up as a market.
  const market = event?.markets[0] ?? needMarket(sandbox, metric.event);
  // Ids follow from the slug and positions counted from 1, so they stay the same between runs. A
  // price of 0.634 is shown as 63%.
  const brief: Brief = {
    id: digest('brief', slug).slice(0, 24),
    slug,
    publishedAt: new Date(publishedAt).toISOString(),
    readTimeMinutes: 3,
    preview,
    headline,
    dek,
    leadMetric: { value: `${Math.round(quoteOf(sandbox, market).price * 100)}%`, label: metric.label },
    stories: stories.map(({ title, items }, story) => ({
      id: `${slug}-${story + 1}`,
      title,
      items: items.map(({ text, links }, item) => ({
        id: `${slug}-${story + 1}-${item + 1}`,
        text,
        ...(links && {
          inlineLinks: Object.entries(links).map(([label, route]) => ({
            id: digest('link', slug, label).slice(0, 8),
            label,
            route,
          })),
        }),
      })),
    })),
  };
  return withGaps(brief, slug, { readTimeMinutes: undefined, dek: '', leadMetric: null });
}

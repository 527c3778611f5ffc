import type { ShareCardMetric, ShareCardModel } from '../../cards/shareCard';

const MOST_FACTS = 3;

/** What a card knows beyond its large figures. Nothing is said twice. */
export function listShowcaseFacts(card: ShareCardModel): ShareCardMetric[] {
  const { hero, movement, event, metrics = [] } = card;
  const said = new Set(
    [hero.value, hero.label, movement?.from, movement?.to, event?.outcome].map((text) => text?.toLowerCase()),
  );
  return [...(event ? [event.result, ...event.metrics] : metrics)]
    .filter(
      ({ value, label }) => !said.has(value.toLowerCase()) && !said.has(`${value} ${label}`.toLowerCase()),
    )
    .slice(0, MOST_FACTS);
}

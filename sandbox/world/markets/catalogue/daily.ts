import { chanceAt, hashText } from '../../noise.ts';
import { ASSETS, assetPrice, usualMove } from '../../tokens/assets.ts';
import { dateText } from './plans.ts';
import { createEvent, DAY, HOUR, type WorldEvent } from './worldModel.ts';

/** A round figure near a value, in steps that people would choose. */
function roundFigure(value: number, step: number): number {
  const power = 10 ** Math.floor(Math.log10(step));
  const nice = Math.ceil(step / power) * power;
  return Number((Math.round(value / nice) * nice).toPrecision(6));
}

const CITIES = [
  { name: 'New York', centre: 61, scale: 3, volume: 142_000 },
  { name: 'London', centre: 57, scale: 2.5, volume: 88_000 },
  { name: 'Seoul', centre: 66, scale: 3, volume: 51_000 },
] as const;

/** The questions that every day has anew. They are decided on that day, before midnight UTC. */
export function planDay(day: number): WorldEvent[] {
  const date = dateText(day);
  const number = Math.round(day / DAY) % 10_000;
  const id = (index: number) => `7${String(number).padStart(4, '0')}${String(index).padStart(2, '0')}`;
  const opensAt = day - 2 * DAY;
  /** No two days draw the same crowd. */
  const crowd = (usual: number, name: string) =>
    Math.round(usual * (0.35 + 0.65 * chanceAt(hashText(name), number)));
  const coins = (['BTC', 'ETH', 'SOL', 'XRP'] as const).map((asset, index) => {
    const middle = assetPrice(asset, opensAt);
    const step = middle * usualMove(asset, 2 * DAY) * 0.7;
    const rungs = [
      ...new Set([-3, -2, -1, 0, 1, 2, 3].map((away) => roundFigure(middle + away * step, step))),
    ];
    const name = ASSETS[asset].name;
    return createEvent({
      id: id(index),
      title: `${name} above ___ on ${date}?`,
      description: `Each market resolves to "Yes" if the price of ${name} at 8:00 PM UTC on ${date} is above the one named.`,
      tags: ['crypto', asset.toLowerCase(), 'daily'],
      startsAt: opensAt,
      endsAt: day + 20 * HOUR,
      volume24h: crowd([964_000, 421_000, 203_000, 97_000][index] ?? 50_000, asset),
      nerves: 1.5,
      odds: { kind: 'price', asset, rungs },
      art: `coin:${asset}`,
      markets: rungs.map((rung) => ({
        question: `Will the price of ${name} be above $${rung.toLocaleString('en-US')} on ${date}?`,
        groupItemTitle: `$${rung.toLocaleString('en-US')}`,
      })),
    });
  });
  const weather = CITIES.map(({ name, centre, scale, volume }, index) => {
    const bounds = [-2, -1, 0, 1, 2].map((away) => centre + away * 2);
    const labels = bounds.map((low, place) =>
      place === 0 ? `${low + 1}°F or below` : place === 4 ? `${low}°F or higher` : `${low}–${low + 1}°F`,
    );
    return createEvent({
      id: id(10 + index),
      title: `Highest temperature in ${name} on ${date}?`,
      description: `Resolves to the range that holds the highest temperature measured at ${name}'s main airport on ${date}.`,
      tags: ['weather', 'climate-science', 'daily'],
      startsAt: opensAt,
      endsAt: day + DAY - 1000,
      volume24h: crowd(volume, name),
      odds: {
        kind: 'exclusive',
        chances: bounds.map((low) => Math.exp(-(((low - centre) / (scale * 1.2)) ** 2))),
      },
      art: 'weather',
      negRisk: true,
      markets: labels.map((label) => ({
        question: `Will the highest temperature in ${name} be ${label} on ${date}?`,
        groupItemTitle: label,
      })),
    });
  });
  const rain = createEvent({
    id: id(20),
    title: `Will it rain in Paris on ${date}?`,
    description: `Resolves to "Yes" if measurable rain falls at the Montsouris station on ${date}.`,
    tags: ['weather', 'climate-science', 'daily'],
    startsAt: opensAt,
    endsAt: day + DAY - 1000,
    volume24h: crowd(23_400, 'rain'),
    odds: { kind: 'single', chance: 0.35 + (number % 5) * 0.08 },
    art: 'weather',
    markets: [{ question: `Will it rain in Paris on ${date}?` }],
  });
  const stocks = createEvent({
    id: id(21),
    title: `S&P 500 Up or Down on ${date}?`,
    description: `Resolves to "Up" if the S&P 500 closes on ${date} higher than on the trading day before, and to "Down" otherwise.`,
    tags: ['finance', 'stocks', 'daily'],
    startsAt: opensAt,
    endsAt: day + 21 * HOUR,
    volume24h: crowd(131_000, 'stocks'),
    nerves: 2,
    odds: { kind: 'single', chance: 0.52 },
    art: 'finance',
    markets: [{ question: `S&P 500 Up or Down on ${date}?`, outcomes: ['Up', 'Down'] }],
  });
  return [...coins, ...weather, rain, stocks];
}

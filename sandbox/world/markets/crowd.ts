/*
 * Derives an invented trader from a number, with no stored list: the same number gives the same
 * wallet, pseudonym, name and picture, so trades and holders built elsewhere can refer to a person
 * by index alone.
 */
import { digest } from '../../api.ts';
import { chanceAt, hashText } from '../noise.ts';
import { letterArt } from './artPaths.ts';

/** The invented people who trade here besides the ones who sign in. */
export interface Trader {
  wallet: string;
  displayName: string | null;
  pseudonym: string;
  image: string | null;
}

const FIRST = [
  'Quiet',
  'Amber',
  'Northern',
  'Lucky',
  'Patient',
  'Salty',
  'Velvet',
  'Rapid',
  'Copper',
  'Distant',
  'Honest',
  'Misty',
];
const SECOND = [
  'Otter',
  'Falcon',
  'Harbor',
  'Lantern',
  'Walnut',
  'Comet',
  'Badger',
  'Willow',
  'Anchor',
  'Sparrow',
  'Maple',
];
const NAMES = [
  'dana.k',
  'mostlyright',
  'tomasz',
  'evgrinder',
  'nia',
  'longshot_lou',
  'halfkelly',
  'priya_s',
  'onthemargin',
  'weathergeek',
];

export const CROWD_SIZE = FIRST.length * SECOND.length;

export function traderAt(index: number): Trader {
  const place = Math.abs(Math.floor(index)) % CROWD_SIZE;
  // The remainder picks the first word and the quotient the second, so no two places share a
  // pseudonym: place 25 gives 25 % 12 = 1 and floor(25 / 12) = 2, hence Amber-Harbor.
  const pseudonym = `${FIRST[place % FIRST.length]}-${SECOND[Math.floor(place / FIRST.length)]}`;
  const wallet = `0x${digest('trader', place).slice(0, 40)}`;
  const name = chanceAt(hashText(wallet), 1) < 0.4 ? NAMES[place % NAMES.length] : undefined;
  return {
    wallet,
    pseudonym,
    displayName: name ? `${name}${place > 40 ? place : ''}` : null,
    image: name ? letterArt('person', name.slice(0, 2).toUpperCase(), '#7C8CFF') : null,
  };
}

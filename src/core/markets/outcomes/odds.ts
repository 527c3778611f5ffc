import { parseNumeric } from '@/core/records';
import { clamp } from '../numbers';

/** What one unit staked pays back: 1 / probability with two decimals; 0 when there is no chance. */
export function decimalOdds(probability: number): number {
  return probability > 0 ? Math.round(100 / probability) / 100 : 0;
}

/** A price as the backend writes it, as a chance of 0 to 1. Above 1 it is a percentage; unreadable is 0. */
export function readProbability(price: unknown): number {
  const value = parseNumeric(price) ?? 0;
  return clamp(value > 1 ? value / 100 : value, 0, 1);
}

export function deriveOdds(price: unknown): { probability: number; price: number } {
  const probability = readProbability(price);
  return { probability, price: decimalOdds(probability) };
}

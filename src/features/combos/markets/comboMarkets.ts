import * as v from 'valibot';
import type { ComboMarketsFilter } from '@/core/predictions/discovery/DiscoveryClient';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import {
  AnyText,
  Figure,
  FilledText,
  Flag,
  IdText,
  maybe,
  orNull,
  plainObject,
  validItems,
  validValues,
} from '@/core/schemas';
import { readAnswer } from '@/core/sdk/readAnswer';

const MaybeText = maybe(v.string());

const ComboMarketOutcome = plainObject({
  positionId: MaybeText,
  label: MaybeText,
  /** A probability, or cents when it is above 1. */
  indicativePrice: Figure,
});

const ComboMarket = v.object({
  conditionId: FilledText,
  title: AnyText,
  /** "moneyline", "spread", "total" or another word. */
  kind: MaybeText,
  imageUrl: MaybeText,
  outcomes: v.object({ yes: ComboMarketOutcome, no: ComboMarketOutcome }),
});

/** A game with its markets by kind. */
const ComboGame = v.object({
  title: MaybeText,
  imageUrl: MaybeText,
  legs: validValues(validItems(ComboMarket)),
});

const ComboMarketsListing = v.object({
  data: validItems(ComboGame),
  hasMore: Flag,
  cursor: orNull(IdText),
});

/** One side of a market that combos take. */
export type ComboMarketOutcome = v.InferOutput<typeof ComboMarketOutcome>;
export type ComboMarket = v.InferOutput<typeof ComboMarket>;
export type ComboGame = v.InferOutput<typeof ComboGame>;

/** The markets that can be combined, as the backend lists them. */
export const listComboMarkets = async (filter?: ComboMarketsFilter) =>
  readAnswer(ComboMarketsListing, await discoveryClient.listComboMarkets(filter));

import * as v from 'valibot';
import { validItems } from '@/core/schemas';
import { createDeviceStore } from '@/core/stores/createStore';

const PinSchema = v.object({
  categorySlug: v.string(),
  /** Null for the whole category. */
  subtopicSlug: v.nullable(v.string()),
  pinnedAt: v.number(),
});

/** A topic that somebody keeps at the front. */
export type PredictionExplorePin = v.InferOutput<typeof PinSchema>;

interface ExplorePinsState {
  pins: readonly PredictionExplorePin[];
  togglePin(categorySlug: string, subtopicSlug?: string | null): void;
}

export const getPredictionExplorePinKey = (categorySlug: string, subtopicSlug?: string | null): string =>
  `${categorySlug}:${subtopicSlug ?? 'all'}`;

const keyOf = (pin: PredictionExplorePin) => getPredictionExplorePinKey(pin.categorySlug, pin.subtopicSlug);

export const usePredictionExplorePinsStore = createDeviceStore<ExplorePinsState>(
  (set, get) => ({
    pins: [],
    togglePin(categorySlug, subtopicSlug = null) {
      const { pins } = get();
      const key = getPredictionExplorePinKey(categorySlug, subtopicSlug);
      const others = pins.filter((pin) => keyOf(pin) !== key);
      const isPinned = others.length < pins.length;
      set({ pins: isPinned ? others : [...pins, { categorySlug, subtopicSlug, pinnedAt: Date.now() }] });
    },
  }),
  {
    name: 'prediction-explore-pins',
    version: 1,
    followsTabs: true,
    pick: ({ pins }) => ({ pins }),
    schema: v.object({ pins: validItems(PinSchema) }),
  },
);

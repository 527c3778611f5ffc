import { useEffect } from 'react';
import { AppRegistry, type RootTag, Text } from 'react-native';
import { useLiveOddsStore } from '@/core/realtime/liveOdds/liveOddsStore';
import { useLiveOutcomeProbability } from '@/core/realtime/liveOdds/useLiveOdds';
import { usePolymarketLiveOddsSubscription } from '@/core/realtime/liveOdds/usePolymarketLiveOddsSubscription';

/**
 * A list of live chances, built as the app builds one, that watches itself: how long each frame's news takes to
 * apply and to draw, and whether anything changes or draws that should not.
 */

interface LiveOddsFigures {
  /** Milliseconds for each frame: the store with all its readers, and then also the rows. */
  applying: number[];
  drawing: number[];
  tokenChanges: number;
  rowsDrawn: number;
  /** The same token changed twice in one frame. */
  doubleChanges: number;
  /** A row was drawn although its token had not changed. */
  strayRows: number;
}

declare global {
  interface Window {
    startMeasuring(): void;
    readFigures(): LiveOddsFigures;
  }
}

const noFigures = (): LiveOddsFigures => ({
  applying: [],
  drawing: [],
  tokenChanges: 0,
  rowsDrawn: 0,
  doubleChanges: 0,
  strayRows: 0,
});
let figures = noFigures();
const lastFrame = new Map<string, unknown>();
const changed = new Set<string>();

const { updatePrices } = useLiveOddsStore.getState();
useLiveOddsStore.setState({
  updatePrices(patches) {
    const before = useLiveOddsStore.getState().prices;
    const start = performance.now();
    updatePrices(patches);
    const applied = performance.now();
    figures.applying.push(applied - start);

    const frame = document.timeline.currentTime;
    for (const [tokenId, entry] of useLiveOddsStore.getState().prices) {
      if (entry === before.get(tokenId)) continue;
      changed.add(tokenId);
      figures.tokenChanges += 1;
      if (lastFrame.get(tokenId) === frame) figures.doubleChanges += 1;
      lastFrame.set(tokenId, frame);
    }
    const watching = performance.now() - applied;
    // React has already asked for its turn, so this one comes when the rows are drawn.
    queueMicrotask(() => figures.drawing.push(performance.now() - start - watching));
  },
});

function Row({ tokenId }: { tokenId: string }) {
  const probability = useLiveOutcomeProbability(tokenId, 0.5) ?? 0;
  useEffect(() => {
    figures.rowsDrawn += 1;
    if (!changed.delete(tokenId)) figures.strayRows += 1;
  });
  return <Text>{`${tokenId}: ${Math.round(probability * 1000) / 10} %`}</Text>;
}

function List({ tokenIds }: { tokenIds: string[] }) {
  usePolymarketLiveOddsSubscription(tokenIds, { maxTokenIds: tokenIds.length });
  return tokenIds.map((tokenId) => <Row key={tokenId} tokenId={tokenId} />);
}

window.startMeasuring = () => {
  figures = noFigures();
  changed.clear();
};
window.readFigures = () => figures;

const count = Number(new URLSearchParams(location.search).get('tokens'));
const tokenIds = Array.from({ length: count }, (_, index) => String(1000 + index));
AppRegistry.registerComponent('bench', () => () => <List tokenIds={tokenIds} />);
// In the browser the root is an element, whatever the type says.
const root: unknown = document.body.appendChild(document.createElement('main'));
AppRegistry.runApplication('bench', { initialProps: {}, rootTag: root as RootTag });

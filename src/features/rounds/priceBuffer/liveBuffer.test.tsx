import { roundAt } from '@sandbox/world/markets/roundRecords.ts';
import { assetPrice } from '@sandbox/world/tokens/assets.ts';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { waitFor } from '@testing-library/react';
import { useRealtimePriceBuffer } from './useRealtimePriceBuffer';

const resolutionSource = 'https://data.chain.link/streams/btc-usd';

test.each(['a round', 'a coin'])('the price of %s moves, also after a cut', async (what) => {
  const { sandbox } = await startTestApp({ user: 'guest', sockets: true });
  const roundKey = what === 'a round' ? roundAt(sandbox, 'BTC', '4h')?.slug : undefined;
  const { result, unmount } = await renderAppHook(() =>
    useRealtimePriceBuffer({ pair: 'BTCUSDT', roundKey, resolutionSource, trackPoints: true }),
  );
  const expectMore = async () => {
    const { length } = result.current.points;
    await waitFor(() => expect(result.current.points.length).toBeGreaterThan(length + 1));
  };
  await expectMore();
  expect(result.current.points.at(-1)?.price).toBeCloseTo(assetPrice('BTC', sandbox.now()), -3);
  sandbox.cutSockets();
  await expectMore();
  unmount();
});

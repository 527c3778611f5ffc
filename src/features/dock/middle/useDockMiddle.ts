import type { Href } from 'expo-router';
import { useEffect, useMemo, useState } from 'react';
import { useServerLead } from '@/core/serverClock';
import { usePositionLivePrice } from '@/features/positions/prices/positionPrices';
import { usePositionsPriceSync } from '@/features/positions/prices/usePositionsPriceSync';
import { useOpenPositions } from '@/features/positions/rail/useOpenPositions';
import type { GlobalDockValue } from '@/frame/docks/globalDock';
import { useSimpleNavigationGuard } from '@/frame/navigationGuard';
import { openPositions } from '@/frame/openPositions';
import { getPredictionSportsGameRoute, getPredictionUpOrDownRoute } from '@/frame/routes/predictionRoutes';
import { haptics } from '@/ui/haptics';
import { useDockCombo, useDockGameScore, useDockLiveGames, useDockRound } from '../dockSources';
import {
  findLiveGamePosition,
  findUpDownRoundPosition,
  getDockComboMiddle,
  getDockLiveMiddle,
  getDockRoundMiddle,
  getRoundSlug,
  isOpenDockPosition,
  priceRow,
  selectDockMiddle,
} from './dockSelectors';

/** A round leaves the dock this long after its end. */
const ROUND_LINGERS_MS = 250;

/** What matters most to the person right now, and what a press on it does. */
export function useDockMiddle(
  enabled: boolean,
): Pick<GlobalDockValue, 'middle' | 'onMiddlePress' | 'roundStartMs'> {
  const { push } = useSimpleNavigationGuard();
  const lead = useServerLead();
  const [drawnAt, setDrawnAt] = useState(Date.now);
  const nowMs = drawnAt + lead;
  const { rows, positions, pnl } = useOpenPositions(enabled);
  const combo = useDockCombo(enabled);

  const games = useDockLiveGames(enabled && rows.some(isOpenDockPosition));
  const inGame = useMemo(() => findLiveGamePosition(rows, games ?? []), [rows, games]);
  useDockGameScore(inGame?.game.gameId);

  const inRound = useMemo(() => findUpDownRoundPosition(rows, nowMs), [rows, nowMs]);
  const slug = inRound ? getRoundSlug(inRound) : '';
  const fetchedRound = useDockRound(slug, enabled && slug !== '');
  const ownRound = fetchedRound?.slug === slug ? fetchedRound : undefined;
  const livePrice = usePositionLivePrice((inGame?.position ?? inRound)?.tokenId);
  const round =
    inRound && ownRound
      ? getDockRoundMiddle({ ...ownRound, position: priceRow(inRound, livePrice), nowMs })
      : null;

  const roundEndMs = round?.endTimeMs;
  useEffect(() => {
    if (roundEndMs === undefined) return;
    const delay = Math.max(0, roundEndMs - lead - Date.now()) + ROUND_LINGERS_MS;
    const timer = setTimeout(() => setDrawnAt(Date.now()), delay);
    return () => clearTimeout(timer);
  }, [roundEndMs, lead]);

  const middle = selectDockMiddle({
    combo: combo && getDockComboMiddle(combo.model, combo.pickCount),
    live: inGame && getDockLiveMiddle({ ...inGame, position: priceRow(inGame.position, livePrice) }),
    round,
    positionsCount: positions.length,
    positionsPnl: pnl,
  });
  // A price beside a live score or a running clock is as live as they are.
  const named = middle.kind === 'live' ? inGame?.position : middle.kind === 'round' ? inRound : undefined;
  usePositionsPriceSync([named?.tokenId], enabled);

  const open = () => {
    haptics.select();
    if (middle.kind === 'live') push(getPredictionSportsGameRoute(middle.gameId) as Href);
    else if (middle.kind === 'round') push(getPredictionUpOrDownRoute(middle.slug) as Href);
    else openPositions();
  };
  return {
    middle,
    onMiddlePress: middle.kind === 'empty' ? undefined : (combo?.onPress ?? open),
    roundStartMs: middle.kind === 'round' && ownRound ? ownRound.candleStartTime * 1000 : null,
  };
}

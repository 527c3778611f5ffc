import { Redirect, useLocalSearchParams } from 'expo-router';
import type { ComponentType } from 'react';
import { lateScreen } from '../lateScreen';
import { NotFoundScreen } from './NotFoundScreen';

/**
 * What whoever works on the app looks into. Only development and test builds hold these screens: the bundler drops the
 * other branch with all that it names.
 */
const SCREENS: ReadonlyMap<string, ComponentType> | undefined =
  __DEV__ || process.env.EXPO_PUBLIC_GALLERY === '1'
    ? new Map([
        [
          'menu',
          lateScreen(() => import('@/features/developer/menu/DeveloperMenuScreen'), 'DeveloperMenuScreen'),
        ],
        [
          'replay',
          lateScreen(
            () => import('@/features/developer/replay/StartupFlowReplayScreen'),
            'StartupFlowReplayScreen',
          ),
        ],
        [
          'chart-lab',
          lateScreen(() => import('@/features/developer/chartLab/LiveChartLabScreen'), 'LiveChartLabScreen'),
        ],
        [
          'toasts',
          lateScreen(() => import('@/features/developer/toasts/ToastTestScreen'), 'ToastTestScreen'),
        ],
        ['loading', lateScreen(() => import('../developer/LoadingPreviewScreen'), 'LoadingPreviewScreen')],
        ['updates', lateScreen(() => import('../developer/UpdateTestScreen'), 'UpdateTestScreen')],
        [
          'share-cards',
          lateScreen(() => import('@/features/developer/designs/ShareCardLabScreen'), 'ShareCardLabScreen'),
        ],
        [
          'wallet-hero',
          lateScreen(() => import('@/features/developer/designs/WalletHeroScreen'), 'WalletHeroScreen'),
        ],
        [
          'referrals',
          lateScreen(
            () => import('@/features/developer/designs/ReferralHubPreviewScreen'),
            'ReferralHubPreviewScreen',
          ),
        ],
        [
          'round',
          lateScreen(
            () => import('@/features/developer/menu/simulation/SimulatedRoundScreen'),
            'SimulatedRoundScreen',
          ),
        ],
      ])
    : undefined;

/** By their names under "/developer/". */
export const DEVELOPER_PAGES: readonly string[] = [...(SCREENS?.keys() ?? [])];

function Held({ name }: { name: string }) {
  if (!SCREENS) return <Redirect href="/" />;
  const Screen = SCREENS.get(name);
  return Screen ? <Screen /> : <NotFoundScreen />;
}

export const DeveloperMenuRoute = () => <Held name="menu" />;
export const StartupFlowReplayRoute = () => <Held name="replay" />;

/** The labs, under "/developer/". */
export function DeveloperPageRoute() {
  return <Held name={useLocalSearchParams<{ page: string }>().page} />;
}

import { type Href, Redirect, useLocalSearchParams } from 'expo-router';
import { NotFoundScreen } from './NotFoundScreen';

/** Pages that once showed designs, under "/preview/". Whoever still opens one lands on what has come of it. */
const TARGETS: ReadonlyMap<string, Href> = new Map<string, Href>([
  ['button-showcase', '/design-system?section=controls'],
  ['motion-showcase', '/design-system?section=patterns'],
  ['moonpay-review', '/(tabs)/home'],
  ['ramp-review', '/(tabs)/home'],
  ['withdraw', '/(tabs)/home'],
  ['execution', '/(tabs)/home'],
  ['order-entry', '/(tabs)/prediction'],
  ['settings-design', '/settings'],
  ['header', '/(tabs)/sports'],
  ['sports-design', '/'],
  ['ws-simulator', '/'],
]);

export function PreviewRoute() {
  const target = TARGETS.get(useLocalSearchParams<{ page: string }>().page);
  return target ? <Redirect href={target} /> : <NotFoundScreen />;
}

export const DesignSystemScreen = () => <Redirect href="/" />;

import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { SportsDiscoveryContent } from './SportsDiscoveryContent';

/** The sports tab. */
export function SportsSection() {
  // The other tabs and the screens that cover this one leave it standing.
  const isFocused = useIsScreenShown();
  return (
    <ScreenWrapper useSafeArea={false} testID="tab.sports">
      <SportsDiscoveryContent isActive={isFocused} />
    </ScreenWrapper>
  );
}

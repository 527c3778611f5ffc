import type { ComponentType } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { BackgroundGradient } from '@/ui/layout/BackgroundGradient';
import { ProfileFailure } from '../failures/ProfileFailure';
import { lateScreen } from '../lateScreen';

/**
 * A late screen of what belongs to somebody: their money, positions, rewards. Without their profile it would take them
 * for a stranger, or for somebody who has nothing.
 */
export const ownScreen: typeof lateScreen = (importFile, name) => {
  const screen = lateScreen(importFile, name);
  return () => <OwnScreen screen={screen} />;
};

function OwnScreen({ screen: Screen }: { screen: ComponentType }) {
  const { authStatus } = useAuth();
  if (authStatus !== 'error') return <Screen />;
  return (
    <BackgroundGradient>
      <ProfileFailure />
    </BackgroundGradient>
  );
}

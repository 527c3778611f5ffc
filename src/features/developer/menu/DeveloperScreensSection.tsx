import { useAuth } from '@/core/auth/AuthProvider';
import { MenuRow } from '@/features/settings/kit/MenuRow';
import { openScreen } from '@/frame/navigationGuard';
import { CompactSection } from '@/ui/display/CompactSection';
import { STARTUP_REPLAY_ROUTE } from '../replay/replayScenarios';
import { MenuRows } from './MenuRows';

const SCREENS = [
  { id: 'replay', path: STARTUP_REPLAY_ROUTE, label: 'First steps, replayed', icon: 'replay' },
  {
    id: 'firstPrediction',
    path: '/prediction/first-prediction?preview=true',
    label: 'First prediction',
    icon: 'gift-outline',
  },
  { id: 'gallery', path: '/gallery', label: 'Every piece of the kit', icon: 'view-grid-outline' },
  { id: 'chartLab', path: '/developer/chart-lab', label: 'Live chart', icon: 'chart-line' },
  { id: 'shareCards', path: '/developer/share-cards', label: 'Share cards', icon: 'cards-outline' },
  { id: 'walletHero', path: '/developer/wallet-hero', label: 'Wallet header', icon: 'wallet-outline' },
  {
    id: 'referrals',
    path: '/developer/referrals',
    label: 'Referrals',
    icon: 'account-multiple-plus-outline',
  },
  { id: 'toasts', path: '/developer/toasts', label: 'Toasts', icon: 'message-outline' },
  { id: 'loading', path: '/developer/loading', label: 'Loading', icon: 'progress-clock' },
  { id: 'updates', path: '/developer/updates', label: 'Updates', icon: 'cellphone-arrow-down' },
];

/** The way to all that developers look into. */
export function DeveloperScreensSection() {
  const { isAuthenticated, isGuestMode } = useAuth();
  // Before the first screen is left there are no sheets, and this page would only ask to sign in with one.
  const hasSheets = isAuthenticated || isGuestMode;
  const screens = SCREENS.filter(({ id }) => hasSheets || id !== 'firstPrediction');
  return (
    <CompactSection title="Screens">
      <MenuRows>
        {screens.map(({ id, path, ...row }, index) => (
          <MenuRow
            key={id}
            {...row}
            showDivider={index < screens.length - 1}
            onPress={() => openScreen(path)}
            testID={`developer.open.${id}`}
          />
        ))}
      </MenuRows>
    </CompactSection>
  );
}

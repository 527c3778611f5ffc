import { SettingsStackScreen } from '../SettingsStackScreen';
import { WalletsOverviewSheet } from './WalletsOverviewSheet';

export function SettingsWalletsScreen() {
  return (
    <SettingsStackScreen title="Wallets">
      <WalletsOverviewSheet showHeader={false} />
    </SettingsStackScreen>
  );
}

import { SettingsPage } from '../kit/SettingsPage';
import { WalletsOverviewSheet } from './WalletsOverviewSheet';

export function SettingsWalletsScreen() {
  return (
    <SettingsPage title="Wallets">
      <WalletsOverviewSheet showHeader={false} />
    </SettingsPage>
  );
}

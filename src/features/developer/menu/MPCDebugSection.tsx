import { ENVIRONMENT } from '@/core/sdk/environment';
import { type MPCWalletInfo, selectMPCSession, selectMPCWallets, useMPCStore } from '@/core/wallet/mpcStore';
import { MenuRow } from '@/features/settings/kit/MenuRow';
import { CompactSection } from '@/ui/display/CompactSection';
import { showWarningToast } from '@/ui/feedback/showToast';
import { InfoRow } from './InfoRow';
import { MenuRows } from './MenuRows';

const IS_ALLOWED = ENVIRONMENT !== 'production';

const shorten = (wallet: MPCWalletInfo | null) => (wallet ? `${wallet.address.slice(0, 8)}…` : 'missing');

/** Makes this device forget a wallet, as faults have done. The wallets themselves and their keys stay. */
export function MPCDebugSection() {
  const { evm, solana } = useMPCStore(selectMPCWallets);
  const { status } = useMPCStore(selectMPCSession);
  const { setWallets } = useMPCStore((state) => state.actions);
  return (
    <CompactSection
      title="MPC Repro Tools"
      caption={
        IS_ALLOWED ? 'Local-only state mutations for wallet readiness bugs' : 'Disabled in production builds'
      }
      testID="developer.wallets"
    >
      <InfoRow label="Environment" value={ENVIRONMENT} />
      <InfoRow label="Wallet status" value={status} />
      <InfoRow label="EVM wallet" value={shorten(evm)} />
      <InfoRow label="Solana wallet" value={shorten(solana)} />
      <MenuRows>
        <MenuRow
          label="Drop local Solana wallet"
          icon="delete-outline"
          showDivider
          disabled={!IS_ALLOWED || !solana}
          onPress={() => {
            setWallets({ evm, solana: null });
            showWarningToast('Local MPC Solana wallet removed');
          }}
          testID="developer.wallets.dropSolana"
        />
        <MenuRow
          label="Drop local EVM wallet"
          icon="delete-outline"
          disabled={!IS_ALLOWED || !evm}
          onPress={() => {
            setWallets({ evm: null, solana });
            showWarningToast('Local MPC EVM wallet removed');
          }}
          testID="developer.wallets.dropEvm"
        />
      </MenuRows>
    </CompactSection>
  );
}

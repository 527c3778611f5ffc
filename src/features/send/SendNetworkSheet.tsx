import { trackFlowStep } from '@/core/analytics';
import { useAuth } from '@/core/auth/AuthProvider';
import { ChainLogo } from '@/features/deposit/pieces/ChainLogo';
import { SendOptionRow } from '@/features/transfers/kit/SendOptionRow';
import { SendSheetOverlay } from '@/features/transfers/kit/SendSheetOverlay';
import { TransferNotice } from '@/features/transfers/kit/TransferPieces';
import { useDeliveryToRecipient } from './cash/useCashNetwork';
import {
  getDeliveryNetworksForFamily,
  type SendDeliveryNetwork,
  SOLANA_DELIVERY_NETWORK,
} from './deliveryNetworks';
import { SEND_COPY } from './sendCopy';
import { useSendFlowStore } from './sendFlowStore';
import { SEND_STEP } from './sendTypes';
import { resolveSendWalletAddress } from './useSendFlow';

interface SendNetworkSheetProps {
  onClose: () => void;
  /** In place of going on to the amount. */
  onSelected?: (network: SendDeliveryNetwork) => void;
}

/** On which network the recipient gets cash: only those on which they have an address. */
export function SendNetworkSheet({ onClose, onSelected }: SendNetworkSheetProps) {
  const { walletInfo } = useAuth();
  const { recipient, contractWallet, chain, deliveryNetworkConfirmed, setDeliveryNetwork, setStep } =
    useSendFlowStore();
  const adapt = useDeliveryToRecipient();
  const { address = '', label, destinationAddresses = {} } = recipient ?? {};
  const { eip155, solana } = destinationAddresses;
  const networks = [
    ...(eip155 ? getDeliveryNetworksForFamily('eip155') : []),
    ...(solana ? [SOLANA_DELIVERY_NETWORK] : []),
  ].map(adapt);
  const recommended = contractWallet
    ? networks.find(({ key }) => contractWallet.networks.includes(key))
    : networks.find((network) => network.recommended);

  const select = (network: SendDeliveryNetwork) => {
    const { key, family } = network;
    setDeliveryNetwork(key, resolveSendWalletAddress(key, walletInfo), destinationAddresses[family]);
    void trackFlowStep('send', 'delivery_network_selected', { feature: 'wallet', chain: key });
    onClose();
    if (onSelected) onSelected(network);
    else setStep(SEND_STEP.AMOUNT);
  };

  const { title, description, descriptionWithSolana, notFound, warning, recommendedBadge } =
    SEND_COPY.network;
  return (
    <SendSheetOverlay
      title={title}
      description={solana ? descriptionWithSolana(label || address) : description(address)}
      onClose={onClose}
      footer={<TransferNotice error>{warning}</TransferNotice>}
      testID="send.network-sheet"
    >
      {networks.map((network) => (
        <SendOptionRow
          key={network.key}
          title={network.label}
          description={contractWallet?.otherNetworks.includes(network.key) ? notFound : network.summary}
          badge={network === recommended ? recommendedBadge : undefined}
          leading={<ChainLogo chain={network} size={22} />}
          selected={deliveryNetworkConfirmed && chain === network.key}
          onPress={() => select(network)}
          testID={`send.network-${network.key}`}
        />
      ))}
    </SendSheetOverlay>
  );
}

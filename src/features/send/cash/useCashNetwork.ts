import { useAuth } from '@/core/auth/AuthProvider';
import { deliverToVenue, getDeliveryNetwork, type SendDeliveryNetwork } from '../deliveryNetworks';
import { useSendFlowStore } from '../sendFlowStore';

/** A network as the present recipient gets cash there; null for a chain on which nobody does. */
export function useCashNetwork(chain: string | null | undefined): SendDeliveryNetwork | null {
  const adapt = useDeliveryToRecipient();
  const network = getDeliveryNetwork(chain);
  return network ? adapt(network) : null;
}

export function useDeliveryToRecipient(): (network: SendDeliveryNetwork) => SendDeliveryNetwork {
  const { user } = useAuth();
  const isVenueAccount = useSendFlowStore(({ contractWallet }) => contractWallet?.isVenueAccount === true);
  const isPaidInUsdce = user?.polymarketWalletType === 'deposit';
  return (network) => (isVenueAccount ? deliverToVenue(network, isPaidInUsdce) : network);
}

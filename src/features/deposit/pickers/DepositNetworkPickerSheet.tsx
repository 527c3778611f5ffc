import { useTranslation } from '@/ui/language';
import type { DepositNetwork, DepositOption } from '../data/depositOptions';
import { formatNetworkRouteSummary, groupNetworksByAddress, providerLabel } from '../data/networkTexts';
import { NetworkIcon } from '../pieces/NetworkIcon';
import { DepositPickerSheet } from './DepositPickerSheet';
import { PickerGroup, PickerRow } from './PickerRow';

interface DepositNetworkPickerSheetProps {
  open: boolean;
  option?: DepositOption;
  selectedNetwork?: DepositNetwork;
  /** The caller closes the sheet. */
  onSelectNetwork: (network: DepositNetwork) => void;
  onClose: () => void;
}

export function DepositNetworkPickerSheet({
  open,
  option,
  selectedNetwork,
  onSelectNetwork,
  onClose,
}: DepositNetworkPickerSheetProps) {
  const { t } = useTranslation();
  const networks = option?.networks ?? [];
  const distinct = networks.filter(
    ({ key }, index) => networks.findIndex((one) => one.key === key) === index,
  );
  return (
    <DepositPickerSheet
      name="funding-deposit-network-picker"
      title={t('deposit.networkPicker.title', 'Send {{symbol}} from', {
        symbol: option?.symbol ?? t('deposit.networkPicker.crypto', 'crypto'),
      })}
      subtitle={t('deposit.networkPicker.subtitle', 'Only this network reaches the address below.')}
      open={open}
      onClose={onClose}
      testID="funding.network-picker"
    >
      {groupNetworksByAddress(distinct).map(({ family, label, networks: grouped }) => (
        <PickerGroup key={family} title={label}>
          {grouped.map((network) => {
            const summary = formatNetworkRouteSummary(network);
            const subtitle = network.requiresAmount
              ? t('deposit.networkPicker.exactAmount', 'Exact amount · {{summary}}', { summary })
              : summary;
            return (
              <PickerRow
                key={network.key}
                leading={<NetworkIcon network={network} />}
                title={network.name}
                subtitle={subtitle}
                accessibilityLabel={[network.name, subtitle, providerLabel(network.provider)].join(', ')}
                selected={network.key === selectedNetwork?.key}
                onPress={() => onSelectNetwork(network)}
                testID={`funding.network.${network.key}`}
              />
            );
          })}
        </PickerGroup>
      ))}
    </DepositPickerSheet>
  );
}

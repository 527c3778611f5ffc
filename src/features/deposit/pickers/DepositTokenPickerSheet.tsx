import { TokenImage } from '@/ui/display/TokenImage';
import { useTranslation } from '@/ui/language';
import type { DepositOption } from '../data/depositOptions';
import { getTokenLogoUri } from '../data/depositRoutes';
import { assetGroups, type GroupedDepositOptions } from '../pieces/assetGroups';
import { DepositPickerSheet } from './DepositPickerSheet';
import { PickerGroup, PickerRow } from './PickerRow';

interface DepositTokenPickerSheetProps {
  open: boolean;
  /** The balance that receives the deposit. */
  accountLabel: string;
  groupedOptions: GroupedDepositOptions;
  selectedOption?: DepositOption;
  /** The caller closes the sheet. */
  onSelectOption: (option: DepositOption) => void;
  onClose: () => void;
}

export function DepositTokenPickerSheet({
  open,
  accountLabel,
  groupedOptions,
  selectedOption,
  onSelectOption,
  onClose,
}: DepositTokenPickerSheetProps) {
  const { t } = useTranslation();
  const networksOf = ({ networks }: DepositOption) =>
    networks.length > 1
      ? t('deposit.tokenPicker.networks', '{{count}} networks', { count: networks.length })
      : (networks[0]?.name ?? t('deposit.asset.network', 'Network'));
  return (
    <DepositPickerSheet
      name="funding-deposit-token-picker"
      title={t('deposit.tokenPicker.title', 'Choose token')}
      subtitle={t('deposit.tokenPicker.subtitle', 'To {{balance}}', { balance: accountLabel })}
      open={open}
      onClose={onClose}
      testID="funding.token-picker"
    >
      {assetGroups(groupedOptions, accountLabel, t).map(({ id, title, options }) => (
        <PickerGroup key={id} title={title}>
          {options.map((option) => {
            const subtitle = `${option.name} · ${networksOf(option)}`;
            return (
              <PickerRow
                key={option.id}
                leading={
                  <TokenImage
                    symbol={option.symbol}
                    logoURI={option.logoUri ?? getTokenLogoUri(option.symbol)}
                    verified={false}
                  />
                }
                title={option.symbol}
                subtitle={subtitle}
                accessibilityLabel={`${option.symbol}, ${subtitle}`}
                selected={option.id === selectedOption?.id}
                onPress={() => onSelectOption(option)}
                testID={`funding.token.${option.id}`}
              />
            );
          })}
        </PickerGroup>
      ))}
    </DepositPickerSheet>
  );
}

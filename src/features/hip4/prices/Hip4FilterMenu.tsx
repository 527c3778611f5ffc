import { haptics } from '@/ui/haptics';
import { NativeMenu } from '@/ui/menu/NativeMenu';
import type { ChoiceOption } from './priceMarket';

interface Hip4FilterMenuProps {
  label: string;
  options: readonly ChoiceOption[];
  value: string;
  onChange: (value: string) => void;
  testID?: string;
}

/** One of many choices, behind a button that shows it. */
export function Hip4FilterMenu({ label, options, value, onChange, testID }: Hip4FilterMenuProps) {
  const shown = options.find((option) => option.value === value)?.label ?? label;
  return (
    <NativeMenu
      label={shown}
      menuTitle={label}
      accessibilityLabel={`${label}: ${shown}`}
      actions={options.map((option) => ({
        id: option.value,
        title: option.label,
        state: option.value === value ? 'on' : 'off',
      }))}
      onSelect={(chosen) => {
        haptics.select();
        onChange(chosen);
      }}
      variant="ghost"
      size="compact"
      testID={testID}
    />
  );
}

import type { IconFamily } from '@/ui/controls/NativeIcon';

export interface SettingsIcon {
  name: string;
  family?: IconFamily;
  /** The same symbol in the iPhone's own set. */
  sf?: string;
}

interface RowTexts {
  key: string;
  title: string;
  subtitle?: string;
  icon?: SettingsIcon;
  testID?: string;
}

/** What a row says while its change is being saved, and when that failed. */
interface RowProgress {
  disabled?: boolean;
  loading?: boolean;
  error?: string;
}

export interface SettingsActionRow extends RowTexts, RowProgress {
  kind: 'action';
  valueLabel?: string;
  destructive?: boolean;
  onPress: () => void;
}

export interface SettingsInfoRow extends RowTexts {
  kind: 'info';
  valueLabel?: string;
  muted?: boolean;
}

export interface SettingsSwitchRow extends RowTexts, RowProgress {
  kind?: 'switch';
  value: boolean;
  onValueChange: (value: boolean) => void;
}

export type SettingsRow = SettingsActionRow | SettingsInfoRow | SettingsSwitchRow;

/** A group of rows with what stands around it. */
export interface SettingsSection {
  key: string;
  title?: string;
  caption?: string;
  error?: string;
  /** Offered beside the error. */
  onRetry?: () => void;
  items: readonly SettingsRow[];
  footer?: string;
  testID?: string;
}

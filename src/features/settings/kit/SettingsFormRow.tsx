import { Pressable, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { AnimatedSwitch } from '@/ui/controls/AnimatedSwitch';
import { keyboardPresses } from '@/ui/controls/keyboardPresses';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { spokenState } from '@/ui/controls/spokenState';
import { AlertText } from '@/ui/feedback/AlertText';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import type {
  SettingsActionRow,
  SettingsIcon,
  SettingsInfoRow,
  SettingsRow,
  SettingsSwitchRow,
} from './settingsSections';

/** Diameter of the disc behind a row's icon. */
export const ICON_WELL = 34;

export function SettingsFormRow({ row }: { row: SettingsRow }) {
  if (row.kind === 'info') return <InfoRow row={row} />;
  return (
    <View>
      {row.kind === 'action' ? <ActionRow row={row} /> : <SwitchRow row={row} />}
      <Progress loading={row.loading} error={row.error} />
    </View>
  );
}

function ActionRow({ row }: { row: SettingsActionRow }) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  const { title, subtitle, valueLabel, loading = false, destructive = false } = row;
  const disabled = row.disabled || loading;
  const spokenValue = loading ? t('settings.form.saving', 'Saving…') : valueLabel;
  return (
    <Pressable
      {...keyboardPresses}
      accessibilityRole="button"
      accessibilityLabel={title}
      accessibilityHint={subtitle}
      {...spokenState(
        { disabled, busy: loading },
        { text: spokenValue },
        { accessibilityRole: 'button', accessibilityLabel: title },
      )}
      disabled={disabled}
      onPress={row.onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed, disabled && styles.disabled]}
      testID={row.testID}
    >
      <IconWell icon={row.icon} />
      <Copy {...{ title, subtitle, valueLabel, destructive }} />
      {!destructive && <NativeIcon name="chevron-forward" size={sizes.iconSm} color={colors.tertiaryText} />}
    </Pressable>
  );
}

function InfoRow({ row }: { row: SettingsInfoRow }) {
  const { title, subtitle, valueLabel, muted } = row;
  return (
    <View
      accessible
      accessibilityLabel={title}
      accessibilityHint={subtitle}
      style={styles.row}
      testID={row.testID}
    >
      <IconWell icon={row.icon} muted={muted} />
      <Copy {...{ title, subtitle, valueLabel, muted }} />
    </View>
  );
}

function SwitchRow({ row }: { row: SettingsSwitchRow }) {
  const { semanticColors } = useUnistyles().theme;
  const { title, subtitle, value } = row;
  const disabled = Boolean(row.disabled || row.loading);
  return (
    <Pressable
      {...keyboardPresses}
      {...spokenState({ checked: value, disabled })}
      accessibilityRole="switch"
      accessibilityLabel={title}
      accessibilityHint={subtitle}
      disabled={disabled}
      onPress={() => row.onValueChange(!value)}
      style={({ pressed }) => [styles.row, pressed && styles.pressed, disabled && styles.disabled]}
      testID={row.testID}
    >
      <IconWell icon={row.icon} />
      <Copy {...{ title, subtitle }} />
      <View aria-hidden style={styles.untouchable}>
        <AnimatedSwitch
          value={value}
          onColor={semanticColors.state.selected}
          offColor={semanticColors.surface.interactive}
        />
      </View>
    </Pressable>
  );
}

function IconWell({ icon, muted }: { icon?: SettingsIcon; muted?: boolean }) {
  const { colors } = useUnistyles().theme;
  if (!icon) return null;
  return (
    <View style={styles.well}>
      <NativeIcon
        {...icon}
        size={18}
        weight="semibold"
        color={muted ? colors.tertiaryText : colors.typography}
      />
    </View>
  );
}

interface CopyProps {
  title: string;
  subtitle?: string;
  valueLabel?: string;
  destructive?: boolean;
  muted?: boolean;
}

function Copy({ title, subtitle, valueLabel, destructive, muted }: CopyProps) {
  const quiet = muted ? 'tertiary' : 'secondary';
  return (
    <View style={styles.copy}>
      <Text variant="body" fontWeight="medium" color={destructive ? 'error' : muted ? 'tertiary' : 'primary'}>
        {title}
      </Text>
      {subtitle ? (
        <Text variant="bodySmall" color={quiet}>
          {subtitle}
        </Text>
      ) : null}
      {valueLabel ? (
        <Text variant="bodySmall" color="secondary">
          {valueLabel}
        </Text>
      ) : null}
    </View>
  );
}

function Progress({ loading, error }: { loading?: boolean; error?: string }) {
  const { t } = useTranslation();
  return (
    <>
      {loading ? (
        <Text variant="caption" color="secondary" aria-live="polite" style={styles.progress}>
          {t('settings.form.saving', 'Saving…')}
        </Text>
      ) : null}
      {error ? (
        <AlertText variant="caption" color="error" style={styles.progress}>
          {error}
        </AlertText>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    minHeight: theme.layout.rowMinHeight,
    paddingHorizontal: theme.layout.cardPadding,
    paddingVertical: theme.spacing.md,
  },
  pressed: { opacity: 0.6 },
  disabled: { opacity: 0.5 },
  well: {
    width: ICON_WELL,
    height: ICON_WELL,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  copy: { flex: 1, minWidth: 0, gap: theme.spacing.xs / 2 },
  untouchable: { pointerEvents: 'none' },
  progress: { paddingHorizontal: theme.layout.cardPadding, paddingBottom: theme.spacing.md },
}));

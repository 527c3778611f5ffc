import { NativeIcon } from '@/ui/controls/NativeIcon';
import { CustomToast } from '@/ui/feedback/CustomToast';
import { dismissToast, showInToastLayer } from '@/ui/feedback/toastLayer';

const ACCENT = '#FAFAFA';

/** "+25 XP · Daily check-in". Nothing for an award of nothing. */
export function showXpToast(
  amountXp: number | undefined,
  label?: string,
  { id = `xp-${Date.now()}`, onPress }: { id?: string; onPress?: () => void } = {},
): void {
  if (typeof amountXp !== 'number' || !(amountXp > 0)) return;
  showInToastLayer(
    <CustomToast
      text={label ? `+${amountXp} XP · ${label}` : `+${amountXp} XP`}
      icon={<NativeIcon family="MaterialCommunityIcons" name="lightning-bolt" size={18} color={ACCENT} />}
      accentColor={ACCENT}
      onPress={onPress}
      onDismiss={() => dismissToast(id)}
    />,
    { id, duration: 3000, position: 'top-center', canWait: true, isBonus: true },
  );
}

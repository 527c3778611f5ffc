import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useHasLargeTextForRows } from '@/ui/layout/largeText';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { formatRampPaymentMethodName } from '../catalog/rampMethods';
import type { RampProviderId } from '../catalog/rampTypes';
import type { RampPaymentMethodOption } from './pickerPayloads';
import { PaymentMethodIcon } from './pickers/PaymentMethodIcon';
import { getPresentationKind } from './pickers/presentationKind';
import { RampProviderLogo } from './RampProviderLogo';

interface RampPaymentMethodListProps {
  methods: readonly RampPaymentMethodOption[];
  /** "grouped" rows are cards, "flat" ones are parted by lines. */
  variant?: 'grouped' | 'flat';
  selectedMethodId?: string;
  onSelectMethod: (option: RampPaymentMethodOption) => void;
  /** Stands in for an empty list. */
  emptyState?: ReactNode;
}

/** The ways to pay, in the order given. */
export function RampPaymentMethodList({
  methods,
  variant = 'grouped',
  selectedMethodId,
  onSelectMethod,
  emptyState = null,
}: RampPaymentMethodListProps) {
  if (methods.length === 0) return emptyState;
  return (
    <View style={variant === 'grouped' ? styles.cards : styles.lines}>
      {methods.map((option) => (
        <MethodRow
          key={option.id}
          option={option}
          isFlat={variant === 'flat'}
          isSelected={option.id === selectedMethodId}
          onPress={() => onSelectMethod(option)}
        />
      ))}
    </View>
  );
}

const PROVIDERS_WITH_LOGO: readonly (RampProviderId | undefined)[] = [
  'moonpay',
  'coinbase',
  'transak',
  'onramp',
];

interface MethodRowProps {
  option: RampPaymentMethodOption;
  isFlat: boolean;
  isSelected: boolean;
  onPress: () => void;
}

function MethodRow({ option, isFlat, isSelected, onPress }: MethodRowProps) {
  const { colors } = useUnistyles().theme;
  const { id, providerId, providerLabel } = option;
  const kind = getPresentationKind(option);
  const name = formatRampPaymentMethodName({ id, name: option.name, presentationKind: kind });
  const hasLargeText = useHasLargeTextForRows();
  const numberOfLines = isFlat || hasLargeText ? undefined : 1;
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole="button"
      accessibilityLabel={providerLabel ? `${name}, ${providerLabel}` : name}
      accessibilityState={{ selected: isSelected }}
      onPress={onPress}
      style={[styles.row, isFlat ? styles.line : styles.card, !isFlat && isSelected && styles.selectedCard]}
      testID={`payment-method.${id}`}
    >
      <PaymentMethodIcon option={option} kind={kind} isRound={isFlat} />
      <View style={styles.texts}>
        <Text variant="body" fontWeight="semiBold" numberOfLines={numberOfLines}>
          {name}
        </Text>
        {providerLabel ? (
          <View style={styles.provider}>
            {!isFlat && providerId && PROVIDERS_WITH_LOGO.includes(providerId) && (
              <RampProviderLogo provider={providerId} size={20} />
            )}
            <Text variant="caption" color="secondary" numberOfLines={numberOfLines} style={styles.shrinking}>
              {providerLabel}
            </Text>
          </View>
        ) : null}
      </View>
      {isSelected ? (
        <View style={styles.check}>
          <NativeIcon name="checkmark" size={responsiveSize(15)} color={colors.primaryContent} />
        </View>
      ) : (
        <NativeIcon name="chevron-forward" size={responsiveSize(18)} color={colors.secondaryText} />
      )}
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  cards: { gap: theme.spacing.sm },
  lines: { marginHorizontal: theme.layout.pageGutter },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    minHeight: responsiveSize(68),
    paddingVertical: theme.spacing.md,
  },
  card: {
    paddingHorizontal: theme.layout.cardPadding,
    borderRadius: theme.radius.xl,
    borderWidth: 1,
    borderColor: theme.semanticColors.separator.subtle,
    backgroundColor: theme.semanticColors.surface.group,
  },
  selectedCard: {
    borderColor: theme.colors.primary,
    backgroundColor: theme.semanticColors.surface.selected,
  },
  line: { borderTopWidth: 1, borderTopColor: theme.semanticColors.separator.subtle },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  provider: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  shrinking: { flexShrink: 1 },
  check: {
    width: responsiveSize(24),
    height: responsiveSize(24),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.primary,
  },
}));

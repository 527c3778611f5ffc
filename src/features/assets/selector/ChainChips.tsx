import { type ComponentRef, useRef, useState } from 'react';
import { type LayoutChangeEvent, ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ChainLogo } from '@/features/deposit/pieces/ChainLogo';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { toSlug } from '../tokenTexts';
import { ALL_CHAINS, type ChainPresentation } from './selectorChains';

export interface TokenSelectorChainChip {
  /** "ALL" or a chain key. */
  id: string;
  label: string;
  shortLabel: string;
  catalogItem?: ChainPresentation;
}

interface ChainChipsProps {
  chains: readonly ChainPresentation[];
  selectedChain: string;
  onSelect: (chain: string) => void;
}

/** The selector's chain filter. */
export function ChainChips({ chains, selectedChain, onSelect }: ChainChipsProps) {
  const { t } = useTranslation();
  const { layout, spacing } = useUnistyles().theme;
  const row = useRef<ComponentRef<typeof ScrollView>>(null);
  const all = t('sheets.tokenSelector.allChains', 'All');
  const chips: TokenSelectorChainChip[] = [
    { id: ALL_CHAINS, label: all, shortLabel: all },
    ...chains.map((chain) => ({
      id: chain.key,
      label: chain.label,
      shortLabel: chain.shortLabel,
      catalogItem: chain,
    })),
  ];
  // The chip that the flow asked for may lie beyond the edge.
  const [firstChain] = useState(selectedChain);
  const reveal = ({ nativeEvent }: LayoutChangeEvent) =>
    row.current?.scrollTo({ x: Math.max(0, nativeEvent.layout.x - REVEALED_AT), animated: false });

  return (
    <View>
      <ScrollView
        ref={row}
        horizontal
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={{
          gap: spacing.sm,
          paddingHorizontal: layout.pageGutter,
          paddingVertical: spacing.xs,
        }}
      >
        {chips.map(({ id, label, shortLabel, catalogItem }) => (
          <MotionPressable
            key={id}
            feedback="compact"
            accessibilityRole="button"
            accessibilityLabel={
              catalogItem
                ? t('sheets.tokenSelector.showChain', 'Show {{chain}} tokens', { chain: label })
                : t('sheets.tokenSelector.showAll', 'Show All tokens')
            }
            accessibilityState={{ selected: id === selectedChain }}
            hitSlop={{ top: spacing.xs, bottom: spacing.xs }}
            onLayout={id === firstChain ? reveal : undefined}
            onPress={() => {
              haptics.select();
              onSelect(id);
            }}
            testID={`token-selector.chain.${toSlug(id)}`}
            style={[styles.chip, id === selectedChain && styles.selectedChip]}
          >
            {catalogItem ? (
              <View
                style={[styles.badge, catalogItem.family === 'solana' ? styles.solanaBadge : styles.evmBadge]}
              >
                <ChainLogo chain={catalogItem} size={LOGO_SIZE} />
              </View>
            ) : (
              <AllChainsLogoCluster chains={chains} />
            )}
            <Text variant="caption" fontWeight="bold" color={id === selectedChain ? 'primary' : 'secondary'}>
              {shortLabel}
            </Text>
          </MotionPressable>
        ))}
      </ScrollView>
    </View>
  );
}

/** The logos of the first four chains, overlapping in a square. */
export function AllChainsLogoCluster({ chains }: { chains: readonly ChainPresentation[] }) {
  return (
    <View style={styles.cluster}>
      {chains.slice(0, CLUSTER_PLACES.length).map((chain, place) => (
        <View key={chain.key} style={[styles.place, CLUSTER_PLACES[place]]}>
          <ChainLogo chain={chain} size={CLUSTER_LOGO_SIZE} />
        </View>
      ))}
    </View>
  );
}

const REVEALED_AT = 140;
const LOGO_SIZE = 22;
const CLUSTER_LOGO_SIZE = 13;
const CLUSTER_PLACES = [
  { top: 0, left: 0 },
  { top: 0, right: 0 },
  { bottom: 0, left: 0 },
  { bottom: 0, right: 0 },
];

const styles = StyleSheet.create((theme) => ({
  chip: {
    minHeight: theme.sizes.containerMd,
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.sm,
    paddingLeft: theme.spacing.sm,
    paddingRight: theme.spacing.md,
    borderRadius: theme.radius.full,
    borderWidth: 1,
    borderColor: 'transparent',
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  selectedChip: { borderColor: theme.colors.primary, backgroundColor: theme.semanticColors.surface.selected },
  badge: { borderRadius: theme.radius.full },
  // Solana's mark is drawn for a black ground, those of the EVM chains for a white one.
  solanaBadge: { backgroundColor: theme.colors.black },
  evmBadge: { backgroundColor: theme.colors.white },
  cluster: { width: theme.sizes.iconLg, height: theme.sizes.iconLg },
  place: { position: 'absolute' },
}));

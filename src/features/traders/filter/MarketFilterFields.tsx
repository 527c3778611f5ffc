import type { ReactNode, RefObject } from 'react';
import { ScrollView, type ScrollViewInstance, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { SelectionRow } from '@/ui/controls/SelectionRow';
import { useTranslation } from '@/ui/language';
import { FilterPill } from '@/ui/sheets/FilterPill';
import { Text } from '@/ui/text/Text';
import { VenueLogo } from './VenueLogo';
import type { MarketCategoryOption, MarketPlatformOption } from './venues';

interface MarketFilterFieldsProps {
  platforms: readonly MarketPlatformOption[];
  platform: string;
  onPlatformChange: (venue: string) => void;
  categories: readonly MarketCategoryOption[];
  category: string;
  onCategoryChange: (id: string) => void;
  sorts: readonly { value: string; label: string }[];
  sort: string;
  onSortChange: (sort: string) => void;
  showCategories: boolean;
  showSort: boolean;
  /** The venues to choose from stand in place of the controls. */
  venuePickerVisible: boolean;
  onOpenVenuePicker: () => void;
  onCloseVenuePicker: () => void;
  /** Keeps the last rows free of a footer that lies over the sheet. */
  bottomContentInset: number;
  scrollRef?: RefObject<ScrollViewInstance | null>;
}

/** Which markets a list shows, and in which order. */
export function MarketFilterFields({ venuePickerVisible, ...fields }: MarketFilterFieldsProps) {
  return (
    <ScrollView
      // Each page starts at its top.
      key={venuePickerVisible ? 'venue' : 'filters'}
      ref={fields.scrollRef}
      nestedScrollEnabled
      showsVerticalScrollIndicator={false}
      style={styles.list}
      contentContainerStyle={[
        styles.groups,
        { paddingBottom: fields.bottomContentInset },
        // No footer keeps the last venue off the sheet's edge.
        venuePickerVisible && styles.lastOfSheet,
      ]}
    >
      {venuePickerVisible ? <VenueList {...fields} /> : <Controls {...fields} />}
    </ScrollView>
  );
}

type Fields = Omit<MarketFilterFieldsProps, 'venuePickerVisible'>;

function VenueList({ platforms, platform, onPlatformChange, onCloseVenuePicker }: Fields) {
  return (
    <View accessibilityRole="radiogroup">
      {platforms.map(({ value, label }) => (
        <SelectionRow
          key={value}
          leftContent={<VenueLogo venue={value} />}
          title={label}
          selected={value === platform}
          onPress={() => {
            onPlatformChange(value);
            onCloseVenuePicker();
          }}
          testID={`prediction.filters.venue.${value}`}
          style={styles.row}
        />
      ))}
    </View>
  );
}

function Controls({ platforms, platform, sorts, categories, ...fields }: Fields) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const title = t('sheets.signalsFilter.venueLabel', 'Venue');
  const venue = platforms.find(({ value }) => value === platform)?.label ?? platform;
  return (
    <>
      <SelectionRow
        title={title}
        accessibilityLabel={`${title}, ${venue}`}
        rightIcon={
          <View style={styles.venue}>
            <VenueLogo venue={platform} />
            <Text
              variant="bodySmall"
              color="secondary"
              align="right"
              numberOfLines={1}
              style={styles.shrinks}
            >
              {venue}
            </Text>
            <NativeIcon name="chevron-forward" sf="chevron.right" size={16} color={colors.secondaryText} />
          </View>
        }
        onPress={fields.onOpenVenuePicker}
        testID="prediction.filters.venue"
        style={styles.row}
      />
      {fields.showSort && (
        <Group title={t('sheets.signalsFilter.sortLabel', 'Sort by')}>
          {sorts.map(({ value, label }) => (
            <SelectionRow
              key={value}
              title={label}
              selected={value === fields.sort}
              onPress={() => fields.onSortChange(value)}
              testID={`prediction.filters.sort.${value}`}
              style={styles.row}
            />
          ))}
        </Group>
      )}
      {fields.showCategories && (
        <Group title={t('sheets.signalsFilter.categoryLabel', 'Category')}>
          <View style={styles.pills}>
            {categories.map(({ id, label }) => (
              <FilterPill
                key={id}
                accessibilityRole="radio"
                label={label}
                selected={id === fields.category}
                onPress={() => fields.onCategoryChange(id)}
                testID={`prediction.filters.category.${id}`}
              />
            ))}
          </View>
        </Group>
      )}
    </>
  );
}

function Group({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View accessibilityRole="radiogroup" accessibilityLabel={title}>
      <Text variant="caption" fontWeight="bold" color="secondary" style={styles.caption}>
        {title}
      </Text>
      {children}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  list: { flexGrow: 1, flexShrink: 1 },
  groups: { gap: theme.spacing.lg },
  lastOfSheet: { paddingBottom: theme.spacing.xl },
  row: { borderBottomWidth: 0.5, borderBottomColor: theme.semanticColors.separator.subtle },
  venue: {
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: theme.spacing.xs,
  },
  shrinks: { flexShrink: 1 },
  caption: { paddingBottom: theme.spacing.xs },
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: theme.spacing.sm, paddingTop: theme.spacing.xs },
}));

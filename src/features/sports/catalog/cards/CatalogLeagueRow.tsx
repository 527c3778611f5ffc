import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Surface } from '@/ui/display/Surface';
import { type CompetitionCardProps, FavoriteButton } from './FavoriteButton';
import { OpenCompetition } from './OpenCompetition';

export function CatalogLeagueRow({ item, onPress, isFavorite, onToggleFavorite }: CompetitionCardProps) {
  const { colors, sizes } = useUnistyles().theme;
  return (
    <Surface style={styles.row}>
      <OpenCompetition
        {...{ item, onPress }}
        feedback="row"
        assetSize={42}
        titleVariant="body"
        testID={`sports.catalog.league.${item.id}`}
        style={styles.press}
      />
      <FavoriteButton {...{ item, isFavorite, onToggleFavorite }} small />
      <NativeIcon name="chevron-forward" size={sizes.iconSm} color={colors.secondaryText} />
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md, paddingRight: theme.spacing.lg },
  press: {
    flex: 1,
    minWidth: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    paddingVertical: theme.spacing.md,
    paddingLeft: theme.spacing.lg,
  },
}));

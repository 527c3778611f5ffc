import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { SheetControls } from '@/frame/sheets/sheetPayloads';
import { GlassSurface } from '@/ui/controls/glass/GlassSurface';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';

export interface InfoDetailPayload {
  title: string;
  summary?: string;
  description: string;
  bullets?: readonly string[];
  note?: string;
}

/** An explanation: what it is in one line, how it works, its rules one by one, and why it matters. */
export function InfoDetailContent({
  payload,
  scrollRef,
}: { payload?: InfoDetailPayload } & Pick<SheetControls, 'scrollRef'>) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  if (!payload) {
    return (
      <View style={styles.sheet} testID="infoDetail">
        <GlassSurface intensity={72} style={styles.card}>
          <Text variant="h2" fontWeight="bold" accessibilityRole="header">
            {t('infoDetail.emptyTitle', 'More Info')}
          </Text>
          <Text variant="bodySmall" color="secondary">
            {t('infoDetail.emptyText', 'No additional details are available.')}
          </Text>
        </GlassSurface>
      </View>
    );
  }
  const { title, summary, description, bullets = [], note } = payload;
  return (
    <ScrollView ref={scrollRef} contentContainerStyle={styles.sheet} testID="infoDetail">
      <GlassSurface intensity={72} style={[styles.card, styles.row]}>
        <View style={styles.badge}>
          <NativeIcon name="information-outline" size={sizes.iconLg} color={colors.typography} />
        </View>
        <View style={styles.texts}>
          <Text variant="h2" fontWeight="bold" accessibilityRole="header">
            {title}
          </Text>
          {summary ? (
            <Text variant="bodySmall" color="secondary">
              {summary}
            </Text>
          ) : null}
        </View>
      </GlassSurface>
      <Chapter label={t('infoDetail.overview', 'Overview')}>{description}</Chapter>
      {bullets.map((bullet, index) => (
        <GlassSurface key={bullet} intensity={50} style={[styles.card, styles.row]}>
          <View style={styles.number}>
            <Text variant="caption" fontWeight="bold" style={styles.figure}>
              {index + 1}
            </Text>
          </View>
          <Text variant="bodySmall" style={styles.texts}>
            {bullet}
          </Text>
        </GlassSurface>
      ))}
      {note ? <Chapter label={t('infoDetail.whyItMatters', 'Why It Matters')}>{note}</Chapter> : null}
    </ScrollView>
  );
}

function Chapter({ label, children }: { label: string; children: ReactNode }) {
  return (
    <GlassSurface intensity={58} style={styles.card}>
      <Text
        variant="small"
        color="secondary"
        fontWeight="semiBold"
        transform="uppercase"
        letterSpacing={1.2}
        accessibilityRole="header"
      >
        {label}
      </Text>
      <Text variant="bodySmall">{children}</Text>
    </GlassSurface>
  );
}

const styles = StyleSheet.create((theme) => ({
  sheet: { gap: theme.spacing.sm, padding: theme.layout.pageGutter, paddingTop: theme.spacing.xxl },
  card: {
    gap: theme.spacing.sm,
    padding: theme.layout.cardPadding,
    borderRadius: theme.radius.lg,
    borderWidth: theme.border.width,
    borderColor: theme.colors.glassBorder,
  },
  row: { flexDirection: 'row', alignItems: 'flex-start', gap: theme.spacing.md },
  texts: { flex: 1, minWidth: 0, gap: theme.spacing.xs },
  badge: {
    alignItems: 'center',
    justifyContent: 'center',
    width: theme.sizes.containerLg,
    height: theme.sizes.containerLg,
    borderRadius: theme.radius.md,
    backgroundColor: theme.colors.backgroundSecondary,
  },
  number: {
    alignItems: 'center',
    justifyContent: 'center',
    minWidth: theme.sizes.iconLg,
    minHeight: theme.sizes.iconLg,
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.primary,
  },
  figure: { color: theme.colors.primaryContent, ...tabularFigures },
}));

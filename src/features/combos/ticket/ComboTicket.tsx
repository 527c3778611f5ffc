import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import Svg, { Line } from 'react-native-svg';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { t } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { CollapsedRow, type ComboTicketLeg, ComboTicketRow, PlaceholderRow } from './ComboTicketRow';

export type { ComboTicketLeg } from './ComboTicketRow';

export const formatComboTicketTitle = (count: number): string =>
  t('combo.ticket.title', '{{count}}-pick combo', { count });

interface ComboTicketProps {
  legs: readonly ComboTicketLeg[];
  /** Legs that the caller leaves out. They are summed up just before the last one. */
  collapsed?: { count: number; onPress?: () => void };
  compact?: boolean;
  title?: string;
  /** At the right of the title. */
  accessory?: ReactNode;
  /** Asks for one more pick, at the end. */
  placeholder?: { label: string; onPress: () => void };
  /** The legs make a combo as they are. */
  complete?: boolean;
  /** A `ComboTicketStub` follows. */
  hasStub?: boolean;
}

/** A combo as a betting ticket: its legs one under the other, joined by a rail. */
export function ComboTicket(props: ComboTicketProps) {
  const { legs, collapsed, compact = false, title, accessory, placeholder, complete, hasStub } = props;
  const lastIndex = legs.length - 1;
  const hidden = legs.length > 1 ? collapsed : undefined;
  const rail = (up: boolean, down: boolean) => ({ up, down, emphasized: complete });
  return (
    <View style={[styles.card, hasStub && styles.opened]} testID="prediction.comboTicket">
      {title !== undefined && (
        <View style={styles.header}>
          <Text
            variant="h3"
            color="primary"
            fontWeight="bold"
            accessibilityRole="header"
            style={styles.title}
          >
            {title}
          </Text>
          {accessory}
        </View>
      )}
      {legs.map((leg, index) => (
        <View key={leg.key}>
          {hidden && index === lastIndex && (
            <CollapsedRow {...hidden} compact={compact} rail={rail(true, true)} />
          )}
          <ComboTicketRow
            leg={leg}
            compact={compact}
            rail={rail(index > 0, index < lastIndex || placeholder !== undefined)}
          />
        </View>
      ))}
      {placeholder && (
        <PlaceholderRow {...placeholder} compact={compact} rail={rail(legs.length > 0, false)} />
      )}
    </View>
  );
}

/** The lower part of the ticket, behind a perforation. */
export function ComboTicketStub({ children, style }: { children: ReactNode; style?: StyleProp<ViewStyle> }) {
  return (
    <View style={[styles.card, styles.stub, style]}>
      <ComboTicketPerforation />
      {children}
    </View>
  );
}

export function ComboTicketPerforation() {
  const { separator } = useUnistyles().theme.semanticColors;
  return (
    <View style={styles.perforation}>
      <View style={styles.tear}>
        <Svg width="100%" height={TEAR}>
          <Line
            x1="0"
            x2="100%"
            y1={TEAR / 2}
            y2={TEAR / 2}
            stroke={separator.strong}
            strokeWidth={TEAR}
            strokeDasharray="5 5"
          />
        </Svg>
      </View>
      <View style={[styles.edge, { left: -1 }]}>
        <View style={[styles.notch, { right: 0 }]} />
      </View>
      <View style={[styles.edge, { right: -1 }]}>
        <View style={[styles.notch, { left: 0 }]} />
      </View>
    </View>
  );
}

const TEAR = 1.5;
const NOTCH = 20;

const styles = StyleSheet.create(({ spacing, layout, semanticColors: { surface, separator } }) => ({
  card: {
    width: '100%',
    paddingVertical: spacing.sm,
    paddingHorizontal: layout.cardPadding,
    borderRadius: layout.cardRadius,
    borderCurve: 'continuous',
    borderWidth: 1,
    borderColor: separator.subtle,
    backgroundColor: surface.group,
  },
  opened: { borderBottomLeftRadius: 0, borderBottomRightRadius: 0, borderBottomWidth: 0 },
  stub: {
    borderTopLeftRadius: 0,
    borderTopRightRadius: 0,
    borderTopWidth: 0,
    paddingTop: 0,
    paddingBottom: layout.cardPadding,
  },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    paddingVertical: spacing.sm,
  },
  title: { flex: 1 },
  perforation: {
    height: NOTCH,
    justifyContent: 'center',
    marginHorizontal: -layout.cardPadding,
    marginBottom: spacing.sm,
    pointerEvents: 'none',
  },
  tear: { marginHorizontal: 22 },
  /** Shows the half of a notch that is cut out of the card, and the card's border is gone there. */
  edge: { position: 'absolute', top: 0, width: NOTCH / 2, height: NOTCH, overflow: 'hidden' },
  notch: {
    position: 'absolute',
    width: NOTCH,
    height: NOTCH,
    borderRadius: NOTCH / 2,
    borderWidth: 1,
    borderColor: separator.subtle,
    backgroundColor: surface.canvas,
  },
}));

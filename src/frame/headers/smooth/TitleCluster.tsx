import type { ReactNode } from 'react';
import { type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native';
import { useHasLargeTextForRows } from '@/ui/layout/largeText';
import { Text, type TextProps } from '@/ui/text/Text';
import { smoothScreenHeaderStyles as styles } from './smoothScreenHeaderStyles';

/** A text or a number becomes one line; a view is placed as it is. */
export function HeaderText({ value, ...text }: TextProps & { value: ReactNode }) {
  if (typeof value !== 'string' && typeof value !== 'number') return value;
  return (
    <Text numberOfLines={1} {...text}>
      {value}
    </Text>
  );
}

/** A title that is a little too long is written smaller, and only a longer one is cut off. */
const SMALLEST_TITLE = 0.85;

export interface TitleClusterProps {
  title?: ReactNode;
  subtitle?: ReactNode;
  /** Two with large text, unless what stands below needs the room. */
  titleLines?: number | undefined;
  titleStyle?: StyleProp<TextStyle>;
  subtitleStyle?: StyleProp<TextStyle>;
  /** A few letters on the title's line. */
  titleAccessory?: ReactNode;
  titleAccessoryStyle?: StyleProp<ViewStyle>;
  testID?: string;
}

export function TitleCluster({
  title,
  subtitle,
  titleLines,
  titleStyle,
  subtitleStyle,
  titleAccessory,
  titleAccessoryStyle,
  centered = false,
  testID,
}: TitleClusterProps & { centered?: boolean }) {
  const hasLargeText = useHasLargeTextForRows();
  // "Up/Down" is one word, which would break anywhere.
  const name = hasLargeText && typeof title === 'string' ? title.replace('/', '/\u200b') : title;
  return (
    <View style={[styles.cluster, centered && styles.clusterCentered]}>
      <View style={styles.titleLine}>
        <HeaderText
          value={name}
          variant="h3"
          fontWeight="bold"
          accessibilityRole="header"
          numberOfLines={titleLines ?? (hasLargeText ? 2 : 1)}
          adjustsFontSizeToFit
          minimumFontScale={SMALLEST_TITLE}
          style={[styles.title, centered && styles.titleCentered, titleStyle]}
        />
        {(Boolean(titleAccessory) || titleAccessory === 0) && (
          <View
            style={[styles.titleAccessory, titleAccessoryStyle]}
            testID={testID && `${testID}.title-accessory`}
          >
            <HeaderText
              value={titleAccessory}
              variant="small"
              fontWeight="semiBold"
              style={styles.secondary}
            />
          </View>
        )}
      </View>
      <HeaderText
        value={subtitle}
        variant="caption"
        fontWeight="semiBold"
        style={[styles.secondary, subtitleStyle]}
      />
    </View>
  );
}

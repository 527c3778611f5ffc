import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Text } from '@/ui/text/Text';
import { type HeaderStyles, headerStyleSheet } from './headerStyleSheet';

interface HeaderTitleProps {
  /** A view is placed as it is, without the subtitle. */
  title?: ReactNode;
  subtitle?: string;
  centerContent?: boolean;
  textColor?: string;
  styles?: Pick<HeaderStyles, 'titleContainer' | 'titleContainerCenter' | 'centerText'>;
}

export function HeaderTitle({
  title,
  subtitle,
  centerContent = false,
  textColor,
  styles = headerStyleSheet,
}: HeaderTitleProps) {
  if (!title) return null;
  const container = centerContent ? styles.titleContainerCenter : styles.titleContainer;
  if (typeof title === 'object') return <View style={container}>{title}</View>;
  const alignment = centerContent && styles.centerText;
  return (
    <View style={container}>
      <Text
        variant="h3"
        fontWeight="bold"
        numberOfLines={1}
        accessibilityRole="header"
        style={[alignment, textColor !== undefined && { color: textColor }]}
      >
        {title}
      </Text>
      {subtitle ? (
        <Text variant="caption" color="secondary" numberOfLines={1} style={alignment}>
          {subtitle}
        </Text>
      ) : null}
    </View>
  );
}

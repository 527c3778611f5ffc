import { View } from 'react-native';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { ArtifactPnlText } from '../pieces/ArtifactPnlText';
import { formatArtifactUsd } from '../pieces/artifactFormats';

interface HoldingFiguresProps {
  currentValue: number | null | undefined;
  cashPnl: number | null | undefined;
}

/** What a holding is worth, and what it has brought so far. */
export function HoldingFigures({ currentValue, cashPnl }: HoldingFiguresProps) {
  const { t } = useTranslation();
  return (
    <View>
      <Text variant="caption" color="secondary">
        {t('assistant.position.value', 'Current value')}
      </Text>
      <Text variant="title" fontWeight="bold" color="primary" style={tabularFigures}>
        {formatArtifactUsd(currentValue)}
      </Text>
      <ArtifactPnlText value={cashPnl} variant="subtitle" />
    </View>
  );
}

import { View } from 'react-native';
import { sportsSavedAt, sportsSavedLabel } from '@/core/sports/savedCopy';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';

/** Says that what follows is the device's copy. Draws nothing over a fresh answer. */
export function SportsCacheNotice({ data }: { data: unknown }) {
  const { t } = useTranslation();
  const savedAt = sportsSavedAt(data);
  if (!savedAt) return null;
  return (
    <View testID="sports.saved-snapshot">
      <Text variant="caption">
        {`${sportsSavedLabel(savedAt)} · ${t('sports.mayHaveChanged', 'Scores and odds may have changed.')}`}
      </Text>
    </View>
  );
}

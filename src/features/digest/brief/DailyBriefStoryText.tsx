import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { splitStoryText } from './briefTexts';
import type { DailyBriefStoryItem } from './dailyBriefs';

interface DailyBriefStoryTextProps {
  item: DailyBriefStoryItem;
  onActionPress: (route: string) => void;
}

/** One text of a story. Its links lead to other screens of the app. */
export function DailyBriefStoryText({ item, onActionPress }: DailyBriefStoryTextProps) {
  const { t } = useTranslation();
  return (
    <Text variant="body">
      {splitStoryText(item).map(({ text, link }) =>
        link ? (
          <Text
            key={link.id}
            fontWeight="bold"
            underline
            color="inherit"
            accessibilityRole="link"
            accessibilityLabel={t('news.openLink', 'Open {{label}}', { label: link.label })}
            onPress={() => {
              haptics.tap();
              onActionPress(link.route);
            }}
            testID={`daily-brief.inline-link.${link.id}`}
          >
            {text}
          </Text>
        ) : (
          text
        ),
      )}
    </Text>
  );
}

import { useUnistyles } from 'react-native-unistyles';
import { type Translate, useTranslation } from '@/ui/language';
import type { SearchPresentation } from '../results/openResult';
import type { PredictionSmartSearchScope } from '../searchRoutes';
import { NativeStackSearchBar } from './NativeStackSearchBar';
import { PredictionSmartSearchHeader } from './PredictionSmartSearchHeader';

interface SearchFieldProps {
  text: string;
  setText: (text: string) => void;
  scope: PredictionSmartSearchScope;
  isSearching: boolean;
  presentation?: SearchPresentation;
  onClose: () => void;
}

/** The field of the search: in the screen, or for a tab in the navigation bar. */
export function SearchField({ text, setText, scope, isSearching, presentation, onClose }: SearchFieldProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const placeholder = getPlaceholder(scope, t);
  if (presentation === 'tab') {
    return (
      <NativeStackSearchBar
        value={text}
        placeholder={placeholder}
        onChangeText={setText}
        tintColor={colors.primary}
        textColor={colors.typography}
        hintTextColor={colors.secondaryText}
      />
    );
  }
  return (
    <PredictionSmartSearchHeader
      query={text}
      placeholder={placeholder}
      isLoading={isSearching}
      onQueryChange={setText}
      onClear={() => setText('')}
      onClose={onClose}
    />
  );
}

function getPlaceholder(scope: PredictionSmartSearchScope, t: Translate): string {
  switch (scope) {
    case 'markets':
      return t('prediction.search.placeholder.markets', 'Search markets');
    case 'sports':
      return t('prediction.search.placeholder.sports', 'Search teams or games');
    case 'up_or_down':
      return t('prediction.search.placeholder.rounds', 'Search Up or Down markets');
    case 'traders':
      return t('prediction.search.placeholder.traders', 'Search traders');
    case 'my_positions':
      return t('prediction.search.placeholder.picks', 'Search my picks');
    default:
      return t('prediction.search.placeholder.all', 'Search markets, games, traders');
  }
}

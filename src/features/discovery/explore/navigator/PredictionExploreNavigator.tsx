import { SubtopicsRail, type SubtopicsRailProps } from './SubtopicsRail';
import { TopicsRail, type TopicsRailProps } from './TopicsRail';

export type PredictionExploreNavigatorProps =
  /** Leads to the categories. */
  | (TopicsRailProps & { section: 'topics' })
  /** Narrows the active one. */
  | (SubtopicsRailProps & { section: 'subtopics' });

/** The rail of topics at the top of a feed. */
export function PredictionExploreNavigator(props: PredictionExploreNavigatorProps) {
  return props.section === 'topics' ? <TopicsRail {...props} /> : <SubtopicsRail {...props} />;
}

import { EmptyState, type EmptyStateProps } from '@/ui/feedback/EmptyState';

type TraderNothingProps = Required<Pick<EmptyStateProps, 'icon' | 'title' | 'subtitle' | 'testID'>> &
  Pick<EmptyStateProps, 'size'>;

/** In place of what a trader's page has nothing of. */
export function TraderNothing(props: TraderNothingProps) {
  return <EmptyState variant="custom" size="small" animated={false} {...props} />;
}

import { formatCount } from '@/core/figures';
import { t } from '@/ui/language';

type Count = number | null | undefined;

const figure = (count: Count) => ({ count: count ?? 0, number: formatCount(count) });

/** "1,234 followers". */
export const describeFollowers = (count: Count): string =>
  t('account.followers', {
    ...figure(count),
    defaultValue_one: '{{number}} follower',
    defaultValue_other: '{{number}} followers',
  });

/** "12 following". */
export const describeFollowing = (count: Count): string =>
  t('account.following', {
    ...figure(count),
    defaultValue_one: '{{number}} following',
    defaultValue_other: '{{number}} following',
  });

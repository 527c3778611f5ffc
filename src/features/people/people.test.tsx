import { fireEvent, screen } from '@testing-library/react';
import { socialProfile } from '@/features/posts/postSample.fixture';
import { renderSettled } from '@/ui/controls/renderSettled';
import { SocialProfileRow } from './SocialProfileRow';
import { XIdentityBadge } from './XIdentityBadge';

test('a row leaves following to its owner, and nobody follows themselves', async () => {
  const [onPress, onFollowPress] = [jest.fn(), jest.fn()];
  const stranger = socialProfile({ displayName: '', username: '', followerCount: 12345 });
  const { container, rerender } = await renderSettled(
    <SocialProfileRow profile={stranger} {...{ onPress, onFollowPress }} />,
  );
  expect(container).toHaveTextContent('0xadad...adad · 12,345 followers');
  fireEvent.click(screen.getByRole('button', { name: 'Follow 0xadad...adad' }));
  expect(onFollowPress).toHaveBeenCalledWith(stranger);
  fireEvent.click(screen.getByRole('button', { name: '0xadad...adad profile' }));
  expect(onPress).toHaveBeenCalledWith(stranger);

  const self = socialProfile({
    viewerRelationship: { isSelf: true, isFollowing: false },
    followerCount: 1,
  });
  rerender(<SocialProfileRow profile={self} {...{ onPress, onFollowPress }} />);
  expect(container).toHaveTextContent('1 follower');
  expect(container).not.toHaveTextContent('followers');
  expect(screen.queryByTestId('social.profile-row.follow')).toBeNull();
});

test('only what can be a name on X is shown and opened', async () => {
  const open = jest.spyOn(window, 'open').mockReturnValue(null);
  const { container, rerender } = await renderSettled(
    <XIdentityBadge username=" @@trader_1" prefix="X" interactive />,
  );
  expect(container).toHaveTextContent('X · @trader_1');
  fireEvent.click(screen.getByRole('link', { name: 'Open @trader_1 on X' }));
  expect(open).toHaveBeenCalledWith('https://x.com/trader_1', '_blank');
  open.mockRestore();
  for (const username of ['a'.repeat(16), 'a-b', 'a.b', '../evil', undefined]) {
    rerender(<XIdentityBadge username={username} />);
    expect(container).toBeEmptyDOMElement();
  }
});

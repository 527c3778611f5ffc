import type { MenuAction } from '@/ui/menu/menuActions';

/** What the page of a clan shows below its title. */
export type GuildPanel = 'overview' | 'edit' | 'invites' | 'members';

/** What a member can do from the menu of their clan's page. */
export function getGuildActions({
  isOwner,
  isOffered,
  isBusy,
}: {
  isOwner: boolean;
  /** The backend offers clans at present. */
  isOffered: boolean;
  isBusy: boolean;
}): MenuAction[] {
  const members = { id: 'members', title: 'Members' };
  const ending = { attributes: { destructive: true, disabled: isBusy } };
  if (!isOwner) return [members, { id: 'leave', title: 'Leave clan', ...ending }];
  return [
    { id: 'edit', title: 'Edit clan', attributes: { disabled: !isOffered } },
    { id: 'invites', title: 'Invitations' },
    members,
    { id: 'archive', title: 'Archive clan', ...ending },
  ];
}

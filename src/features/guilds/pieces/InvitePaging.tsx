import { ClanAction } from './ClanAction';

interface InvitePagingProps {
  /** Of the page on screen; the first has none. */
  cursor: string | null;
  next: string | null | undefined;
  onChange: (cursor: string | null) => void;
}

/** Leads through invitations that come page by page. */
export function InvitePaging({ cursor, next, onChange }: InvitePagingProps) {
  return (
    <>
      {cursor !== null && (
        <ClanAction variant="quiet" onPress={() => onChange(null)} testID="guild.invites.newest">
          Newest invitations
        </ClanAction>
      )}
      {next && (
        <ClanAction variant="quiet" onPress={() => onChange(next)} testID="guild.invites.older">
          Older invitations
        </ClanAction>
      )}
    </>
  );
}

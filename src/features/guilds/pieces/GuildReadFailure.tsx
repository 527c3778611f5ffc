import { ClanAction } from './ClanAction';
import { GuildErrorMessage } from './GuildErrorMessage';

interface GuildReadFailureProps {
  error: unknown;
  onRetry: () => void;
  testID?: string;
}

/** In place of what could not be read: why, and another try. */
export const GuildReadFailure = ({ error, onRetry, testID }: GuildReadFailureProps) => (
  <>
    <GuildErrorMessage error={error} />
    <ClanAction variant="secondary" onPress={onRetry} testID={testID}>
      Try again
    </ClanAction>
  </>
);

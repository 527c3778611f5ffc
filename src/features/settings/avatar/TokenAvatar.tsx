import { View } from 'react-native';
import { useTokenVerified } from '@/core/sdk/listedTokens';
import { Avatar } from '@/ui/display/Avatar';
import { VerifiedBadge } from '@/ui/display/VerifiedBadge';

interface TokenAvatarProps {
  chainID?: string;
  logoURI?: string;
  symbol?: string;
  size?: number;
  /** When left out, the catalogue knows. */
  verified?: boolean;
  address?: string;
}

/** The first two letters of a symbol, or "?" for none. */
export function getTokenInitials(symbol: string | undefined): string {
  return [...(symbol ?? '').trim().toUpperCase()].slice(0, 2).join('') || '?';
}

/** A token's logo as somebody's picture would look. */
export function TokenAvatar({ chainID, logoURI, symbol, size = 42, verified, address }: TokenAvatarProps) {
  const isListedVerified = useTokenVerified(address);
  return (
    <View style={{ width: size, height: size }} testID="token-image">
      <Avatar
        source={logoURI}
        chainID={chainID}
        initials={getTokenInitials(symbol)}
        size={size}
        textStyle={{ fontSize: Math.max(10, 0.32 * size), lineHeight: Math.max(12, 0.4 * size) }}
      />
      {(verified ?? isListedVerified) && (
        <View style={{ position: 'absolute', top: 2, right: 2 }}>
          <VerifiedBadge size={0.35 * size} variant="gold" />
        </View>
      )}
    </View>
  );
}

import { type DecayStatus, DecayStatusIndicator } from '@/ui/display/DecayStatusIndicator';
import { type SkillLevel, SkillLevelBadge } from '@/ui/display/SkillLevelBadge';
import { TokenImage } from '@/ui/display/TokenImage';
import { VerifiedBadge } from '@/ui/display/VerifiedBadge';
import { Specimen } from '../Specimen';

const levels: readonly SkillLevel[] = [
  'PROVEN_WINNER',
  'EMERGING_WINNER',
  'PROMISING',
  'NO_EDGE',
  'INSUFFICIENT_DATA',
];
const trends: readonly DecayStatus[] = ['IMPROVING', 'STABLE', 'WARNING', 'DECAYING'];

export function TokenPieces() {
  return (
    <>
      <Specimen name="Token logos" inline>
        <TokenImage symbol="USDC" chainID="solana" />
        <TokenImage symbol="eth" chainID="base" verified />
        <TokenImage symbol="BTC" size={56} verified />
        <TokenImage symbol="sol" size={20} />
        <TokenImage />
      </Specimen>
      <Specimen name="Verified" inline>
        <VerifiedBadge size={24} />
        <VerifiedBadge size={24} variant="gold" />
        <VerifiedBadge />
        <VerifiedBadge variant="gold" />
      </Specimen>
      <Specimen name="Skill levels" inline>
        {levels.map((level) => (
          <SkillLevelBadge key={level} skillLevel={level} />
        ))}
      </Specimen>
      <Specimen name="Trends" inline>
        {trends.map((status) => (
          <DecayStatusIndicator key={status} status={status} />
        ))}
        {trends.map((status) => (
          <DecayStatusIndicator key={`${status}-compact`} status={status} compact />
        ))}
      </Specimen>
    </>
  );
}

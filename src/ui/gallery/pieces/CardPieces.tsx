import { AddressQrCard } from '@/ui/display/AddressQrCard';
import { Card } from '@/ui/display/Card';
import { Surface } from '@/ui/display/Surface';
import { Text } from '@/ui/text/Text';
import { Specimen } from '../Specimen';

export function CardPieces() {
  return (
    <>
      <Specimen name="Card with market figures and actions">
        <Card
          tokenSymbol="ETH"
          priceInfo={{ value: 3204.118, change: -41.5, changePercentage: -1.28, isUp: false }}
          volume24h="$18.2B"
          marketCap="$385B"
          actions={[
            { label: 'Buy', icon: 'add' },
            { label: 'Details', variant: 'secondary' },
          ]}
        />
      </Specimen>
      <Specimen name="Glass card">
        <Card variant="glass" title="Surprise bonus">
          <Text variant="bodySmall" color="secondary">
            Come back tomorrow for the next spin.
          </Text>
        </Card>
      </Specimen>
      <Specimen name="Surfaces">
        {(['group', 'interactive', 'raised', 'selected'] as const).map((role) => (
          <Surface key={role} surfaceRole={role} padding="standard">
            <Text variant="bodySmall">{role}</Text>
          </Surface>
        ))}
      </Specimen>
      <Specimen name="Address">
        <AddressQrCard address="0x52908400098527886E0F7030069857D2E4169EE7" />
      </Specimen>
    </>
  );
}

import { MenuRow } from '@/features/settings/kit/MenuRow';
import { CompactSection } from '@/ui/display/CompactSection';
import { MenuRows } from '../MenuRows';
import { SIMULATIONS } from './simulatedRounds';

export function UpOrDownSimulationSection({ onOpen }: { onOpen: (scenario: string) => void }) {
  return (
    <CompactSection
      title="Up or Down Simulation"
      caption="Mock the full detail flow without live market data"
    >
      <MenuRows>
        {SIMULATIONS.map(({ scenario, label, value, icon }, index) => (
          <MenuRow
            key={scenario}
            label={label}
            value={value}
            icon={icon}
            showDivider={index < SIMULATIONS.length - 1}
            onPress={() => onOpen(scenario)}
            testID={`dev.upOrDown.${scenario}`}
          />
        ))}
      </MenuRows>
    </CompactSection>
  );
}

import { expect, test } from 'vitest';
import { calcMaintenanceRemaining } from '../../rules/fleet/maintenanceInterval.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { castPartialObject, loadPage } from '../state/testStoresFilledFromSave.ts';

test.each([105 + 20.2 / 60, 45.01, 312 + 7 / 60])(
  'after a crash, an aircraft needs maintenance, however many hours it has flown (%d hours)',
  async (hobbs_hours) => {
    const { useMissionStore, usePlayerStore } = await loadPage(null);
    const { useUnsavedFlightState } = await import('./unsavedFlightState.ts');
    const { applyValidatedArrivalEffects } = await import('./landingEffectOnAircraftWear.ts');
    const flown = { id: 7, category: 'Airliner', hobbs_hours, last_maintenance_at: String(hobbs_hours - 5) } as const;
    usePlayerStore.setState({ aircraft: [castPartialObject<OwnedAircraft>(flown)] });
    useMissionStore.setState({ activeMission: castPartialObject<ActiveMission>({ id: 'm', selectedAircraftId: 7 }) });
    useUnsavedFlightState.setState({ landingGrade: 'Crash' });
    applyValidatedArrivalEffects();
    const [worn] = usePlayerStore.getState().aircraft;
    expect(calcMaintenanceRemaining(hobbs_hours, flown.category, worn?.last_maintenance_at).overdue).toBe(true);
  },
);

/** Makes the aircraft due for maintenance earlier after a rough landing. This happens only once for each mission. */
import { calcMaintenanceRemaining } from '../../rules/fleet/maintenanceInterval.ts';
import { addHardLandingToUsedHours } from '../../rules/fleet/maintenancePriceByAircraftCategory.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { isSimulatorPaused } from '../state/simConnectStore.ts';
import { findFlownOwnAircraft } from './airportAndAircraftLookups.ts';
import { currentLandingGrade } from './landingGrades.ts';
import { useUnsavedFlightState } from './unsavedFlightState.ts';

/** Returns true only once for each mission, so that a restart can't apply the wear of the same landing again. */
const claimValidatedArrivalEffects = (): boolean => {
  const { landingBgm, changeProgress, saveProgressSnapshot } = useMissionStore.getState();
  if (isSimulatorPaused() || landingBgm.played) return false;
  changeProgress('landingBgm', { played: true, touchdownAt: null, prevOnGround: true });
  void saveProgressSnapshot();
  return true;
};

export const applyValidatedArrivalEffects = (): void => {
  const { activeMission: mission } = useMissionStore.getState();
  if (!claimValidatedArrivalEffects() || !mission) return;
  const aircraft = findFlownOwnAircraft(mission, useUnsavedFlightState.getState().recognised);
  if (!aircraft) return;
  const { id, hobbs_hours, category, last_maintenance_at } = aircraft;
  const { usedH, intervalH } = calcMaintenanceRemaining(hobbs_hours, category, last_maintenance_at);
  const worn = addHardLandingToUsedHours(usedH, intervalH, currentLandingGrade());
  if (worn === usedH) return;
  // This estimate holds until the server sends its own `last_maintenance_at`. It isn't rounded, because rounding could hide that
  // the aircraft is due for maintenance.
  usePlayerStore.getState().patchAircraft(id, { last_maintenance_at: String(hobbs_hours - worn) });
};

/** Updates the stored mission with the page's data. The stored crew is kept, and another aircraft is refused. */
import type { ActiveMission, MissionPhase } from '../../rules/records/mission.ts';
import {
  isGeneralCrewMission,
  markMissionCrewSyncRequired,
  readMissionCrewSnapshot,
  withSnapshot,
} from '../save/crewSnapshotInMission.ts';

type MergedMission =
  | { readonly ok: true; readonly mission: ActiveMission }
  | { readonly ok: false; readonly code: 'CREW_NOT_CONFIRMED' | 'MISSION_CHANGED' | 'MISSION_AIRCRAFT_CHANGED' };

/** Whether both have the same token, or the same id when neither has a token. */
const sameMission = (stored: ActiveMission, incoming: ActiveMission): boolean =>
  stored.token || incoming.token ? stored.token === incoming.token : Boolean(stored.id) && stored.id === incoming.id;

export const mergeMissionCrewForSave = (
  stored: ActiveMission | null,
  storedPhase: MissionPhase,
  incoming: ActiveMission,
  phase: MissionPhase,
): MergedMission => {
  if (!stored || storedPhase === 'COMPLETED') {
    if (!isGeneralCrewMission(incoming)) return { ok: true, mission: incoming };
    if (phase !== 'IDLE') return { ok: false, code: 'CREW_NOT_CONFIRMED' };
    const { crewSnapshot, leaseAcceptance, ...mission } = incoming;
    return { ok: true, mission };
  }
  if (!isGeneralCrewMission(stored)) return { ok: true, mission: incoming };
  if (!sameMission(stored, incoming)) return { ok: false, code: 'MISSION_CHANGED' };
  if (!isGeneralCrewMission(incoming) || incoming.selectedAircraftId !== stored.selectedAircraftId) {
    return { ok: false, code: 'MISSION_AIRCRAFT_CHANGED' };
  }
  const crew = readMissionCrewSnapshot(stored);
  const departs = storedPhase === 'IDLE' && phase !== 'IDLE' && phase !== 'COMPLETED';
  if (departs && !crew?.locked) return { ok: false, code: 'CREW_NOT_CONFIRMED' };

  const { crewSnapshot, leaseAcceptance, ...given } = incoming;
  const mission: ActiveMission = { ...given, ...(stored.leaseAcceptance && { leaseAcceptance: stored.leaseAcceptance }) };
  if (crew) return { ok: true, mission: withSnapshot(mission, crew) };

  const { captainHiredId, copilotHiredId } = stored;
  const sameCrew = { ...mission, captainHiredId, copilotHiredId };
  const hasFlown = storedPhase !== 'IDLE' && phase === 'IDLE';
  return { ok: true, mission: hasFlown ? lockedUnconfirmed(sameCrew) : sameCrew };
};

/**
 * Locks the mission's crew, because the flight has already begun once. The server has to confirm this crew before the next
 * take-off. Only needed for missions from older versions, which stored the pilots but no `crewSnapshot`.
 */
const lockedUnconfirmed = (mission: ActiveMission): ActiveMission => {
  const marked = markMissionCrewSyncRequired(mission);
  return marked.crewSnapshot ? withSnapshot(marked, { ...marked.crewSnapshot, locked: true }) : marked;
};

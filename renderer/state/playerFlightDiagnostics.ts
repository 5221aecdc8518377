/** Writes events of the player's own flights into the diagnostic log. */
import type { DiagnosticContext, DiagnosticRecord, PageDiagnosticEvent } from '../../rules/records/diagnosticEvents.ts';
import type { ActiveMission, MissionPhase } from '../../rules/records/mission.ts';

/**
 * Builds the context that the flight records share. A check ride takes precedence: a mission that
 * is both a check ride and competitive gets the source `CHECK_RIDE`, not `GLOBAL`.
 */
export const directFlightIdentity = (mission: ActiveMission, phase: MissionPhase) => {
  const competitiveOrOwn = mission.isCompetitive ? 'GLOBAL' : 'MISSION';
  return {
    source: mission.isCheckRide ? 'CHECK_RIDE' : competitiveOrOwn,
    mission_id: mission.id,
    mission_type: mission.missionType,
    dep: mission.departure,
    arr: mission.arrival,
    phase,
  } satisfies DiagnosticContext<PageDiagnosticEvent>;
};

export const recordDirectFlightDiagnostic = <Event extends PageDiagnosticEvent, Context extends DiagnosticContext<Event>>(
  record: DiagnosticRecord<Event, Context>,
): void => {
  try {
    window.diagnosticsAPI.recordFlight(record);
  } catch {
    // A flight must not fail because it couldn't be logged.
  }
};

/**
 * The shared context carries the phase that is being left. Going from `AT_DEPARTURE` to
 * `IN_FLIGHT` therefore writes two records, first the phase change and then the start of the
 * flight, and both have `AT_DEPARTURE` as `phase`. Any other change writes only the first.
 */
export const recordPhaseChange = (mission: ActiveMission, from: MissionPhase, to: MissionPhase): void => {
  const context = directFlightIdentity(mission, from);
  recordDirectFlightDiagnostic({ event: 'MISSION_PHASE_CHANGED', context: { ...context, from_phase: from, to_phase: to } });
  if (from === 'AT_DEPARTURE' && to === 'IN_FLIGHT') recordDirectFlightDiagnostic({ event: 'DIRECT_FLIGHT_STARTED', context });
};

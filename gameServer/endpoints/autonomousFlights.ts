/** Answers the calls about missions that hired crews fly without the player. */
import type { AiMissionCandidate } from '../../rules/records/autonomousMissions.ts';
import { missionTypes } from '../../rules/records/mission.ts';
import type { AutonomousCalls } from '../../rules/records/server/autonomousCalls.ts';
import { listOf, nonEmptyText, number, oneOf, partlyCheckedObject, shapeWithOnlyFields } from '../../rules/valueShapes.ts';
import { completeAndPayCrewFlight } from '../autonomous/arrival.ts';
import { returnToHub, startMission } from '../autonomous/dispatch.ts';
import { cancelCrewFlight, findActiveCrewFlight, storeCrewFlightProgress } from '../autonomous/hiredCrewFlights.ts';
import { defineMutation, defineQuery, defineQueryNeedingNoGame, type EndpointGroup } from '../endpointDefinition.ts';
import { refusalCodeOf } from '../refusals.ts';

const candidate = partlyCheckedObject<AiMissionCandidate>({
  departure: nonEmptyText,
  arrival: nonEmptyText,
  missionType: oneOf(...missionTypes),
  loadFactor: number,
});
const progress = { session_id: nonEmptyText, claimed_elapsed_sec: number };

export const autonomousFlights: EndpointGroup<AutonomousCalls> = {
  'GET /v1/ai-missions': defineQueryNeedingNoGame({}, ({ game }) => ({ sessions: game?.aiSessions ?? [] })),

  'POST /v1/ai-missions/start': defineMutation({ aircraft_instance_id: nonEmptyText, candidate }, (context, wish) => ({
    session: startMission(context, wish.aircraft_instance_id, wish.candidate),
  })),

  'POST /v1/ai-missions/collect': defineMutation(progress, (context, { session_id, claimed_elapsed_sec }) =>
    completeAndPayCrewFlight(context, findActiveCrewFlight(context, session_id), claimed_elapsed_sec),
  ),

  'POST /v1/ai-missions/cancel': defineMutation({ session_id: nonEmptyText }, (context, { session_id }) => ({
    session: cancelCrewFlight(context, findActiveCrewFlight(context, session_id)),
  })),

  'POST /v1/ai-missions/return-hub': defineMutation(
    { session_id: nonEmptyText, to_icao: nonEmptyText, claimed_elapsed_sec: number },
    (context, { session_id, to_icao, claimed_elapsed_sec }) =>
      returnToHub(context, findActiveCrewFlight(context, session_id), to_icao, claimed_elapsed_sec),
  ),

  'POST /v1/ai-missions/commit-progress': defineQuery(
    { sessions: listOf(shapeWithOnlyFields(progress)) },
    (context, { sessions }) => ({
      results: sessions.map(({ session_id, claimed_elapsed_sec }) => {
        try {
          const session = findActiveCrewFlight(context, session_id);
          storeCrewFlightProgress(context, session, claimed_elapsed_sec);
          return { session_id, ok: true, anchor_elapsed_sec: session.anchor_elapsed_sec };
        } catch (error) {
          return { session_id, ok: false, failure: { code: refusalCodeOf(error) } };
        }
      }),
    }),
  ),

  'POST /v1/ai-missions/resume': defineQueryNeedingNoGame({}, ({ game }) => ({
    sessions: game?.aiSessions.filter(({ status }) => status === 'ACTIVE') ?? [],
  })),
};

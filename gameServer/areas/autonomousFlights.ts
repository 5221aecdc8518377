/** Answers the calls about missions that hired crews fly without the player. */
import type { AiMissionCandidate } from '../../rules/records/autonomous.ts';
import { missionTypes } from '../../rules/records/mission.ts';
import type { AutonomousCalls } from '../../rules/records/server/autonomousCalls.ts';
import { collectEarnings } from '../autonomous/arrival.ts';
import { returnToHub, startMission } from '../autonomous/dispatch.ts';
import { cancelCrewFlight, findActiveCrewFlight, storeCrewFlightProgress } from '../autonomous/sessions.ts';
import { fields, keepAllFields, list, noParameters, number, oneOf, text } from '../checks.ts';
import { accountQuery, type EndpointGroup, mutation, query } from '../endpoint.ts';
import { refusalCodeOf } from '../refusals.ts';

const candidate = keepAllFields<AiMissionCandidate>(
  fields({ departure: text, arrival: text, missionType: oneOf(...missionTypes), loadFactor: number }),
);
const progress = fields({ session_id: text, claimed_elapsed_sec: number });

export const autonomousFlights: EndpointGroup<AutonomousCalls> = {
  'GET /v1/ai-missions': accountQuery(noParameters, ({ game }) => ({ sessions: game?.aiSessions ?? [] })),

  'POST /v1/ai-missions/start': mutation(fields({ aircraft_instance_id: text, candidate }), (turn, wish) => ({
    session: startMission(turn, wish.aircraft_instance_id, wish.candidate),
  })),

  'POST /v1/ai-missions/collect': mutation(progress, (turn, { session_id, claimed_elapsed_sec }) =>
    collectEarnings(turn, findActiveCrewFlight(turn, session_id), claimed_elapsed_sec),
  ),

  'POST /v1/ai-missions/cancel': mutation(fields({ session_id: text }), (turn, { session_id }) => ({
    session: cancelCrewFlight(turn, findActiveCrewFlight(turn, session_id)),
  })),

  'POST /v1/ai-missions/return-hub': mutation(
    fields({ session_id: text, to_icao: text, claimed_elapsed_sec: number }),
    (turn, { session_id, to_icao, claimed_elapsed_sec }) =>
      returnToHub(turn, findActiveCrewFlight(turn, session_id), to_icao, claimed_elapsed_sec),
  ),

  'POST /v1/ai-missions/commit-progress': query(fields({ sessions: list(progress) }), (turn, { sessions }) => ({
    results: sessions.map(({ session_id, claimed_elapsed_sec }) => {
      try {
        const session = findActiveCrewFlight(turn, session_id);
        storeCrewFlightProgress(turn, session, claimed_elapsed_sec);
        return { session_id, ok: true, anchor_elapsed_sec: session.anchor_elapsed_sec };
      } catch (error) {
        return { session_id, ok: false, failure: { code: refusalCodeOf(error) } };
      }
    }),
  })),

  'POST /v1/ai-missions/resume': accountQuery(noParameters, ({ game }) => ({
    sessions: game?.aiSessions.filter(({ status }) => status === 'ACTIVE') ?? [],
  })),
};

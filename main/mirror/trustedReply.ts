/** Reads what a reply from the game server says about the company, no matter which request it answers. */
import type { ServerCompletedCrewFlight, ServerCrewMission } from '../../rules/records/server/autonomousCalls.ts';
import type { ServerCalls } from '../../rules/records/server/calls.ts';
import type {
  ServerAircraft,
  ServerCompany,
  ServerEconomy,
  ServerEmployee,
  ServerEmployeeProgress,
  ServerItem,
  ServerMovement,
  ServerPlayerFlightTotals,
} from '../../rules/records/server/company.ts';
import type { LeaseReturnFields } from '../../rules/records/server/missionCalls.ts';
import { fieldsOf, textOrEmpty } from '../readUntypedValues.ts';
import { findCompanyChangingCall, V1_MUTATIONS } from '../serverLink/changes.ts';
import type { EndedAiMission } from './aiMissionEnd.ts';
import type { ColumnsToWrite } from './mirrorRows.ts';
import { careerFields } from './playerRowFromServer.ts';

/** All fields that a reply can have. Each field that is present was checked when the reply arrived. */
export interface TrustedReply extends Partial<LeaseReturnFields> {
  readonly economy?: ServerEconomy | null;
  readonly company?: ServerCompany;
  readonly inventory?: readonly ServerItem[];
  readonly visited_airports?: readonly string[];
  readonly movement?: ServerMovement | null;
  readonly aircraft?: ServerAircraft | readonly ServerAircraft[] | null;
  readonly employees?: readonly ServerEmployee[];
  readonly employee?: ServerEmployee;
  readonly crew_growth?: readonly ServerEmployeeProgress[];
  readonly mechanics?: readonly ServerEmployeeProgress[];
  readonly transit?: ServerCalls['POST /v1/ai-missions/return-hub']['reply']['transit'];
  /** If an employee was relocated, and not an aircraft, there is no `instance_id`. */
  readonly relocation?: { readonly instance_id?: string; readonly arrives_at?: string } | null;
  readonly career?: ServerPlayerFlightTotals;
  readonly training_manual?: number;
  readonly pilot_rating_index?: number;
  readonly pity?: object;
  /** If items were sold, and not an aircraft, there is no `instance_id`. */
  readonly sale?: { readonly instance_id?: string };
  readonly instance_id?: string;
  readonly session?: ServerCrewMission;
  readonly session_id?: string;
  readonly settlement?: { readonly time_policy?: string };
  readonly completed_flight?: ServerCompletedCrewFlight;
  readonly cancelled_ai_session_ids?: readonly string[];
}

/** A reply with none of these fields is written into the save only if `changes.ts` says "always". */
const fieldsThatChangeSave = [
  'economy',
  'company',
  'inventory',
  'visited_airports',
  'movement',
  'aircraft',
  'employees',
  'employee',
  'transit',
] satisfies readonly (keyof TrustedReply)[];

/**
 * Whether the mirror writes the reply into the save. Calls that create, import or reset a company write their replies themselves.
 */
export const isReplyForSave = (path: string, reply: TrustedReply): boolean => {
  const work = findCompanyChangingCall(path)?.save;
  if (work === 'caller' || work === 'replaces') return false;
  return work === 'always' || fieldsThatChangeSave.some((field) => reply[field]);
};

/**
 * Returns only the fields that tell what has ended, such as missions and leases. This is for a reply that is older than the save:
 * its other fields are out of date.
 */
export const dropFieldsOlderThanSave = (reply: TrustedReply): TrustedReply => {
  const { economy, company, inventory, visited_airports, career, training_manual, pilot_rating_index, pity, ...told } = reply;
  const { movement, transit, relocation, session, aircraft, employees, employee, crew_growth, mechanics, ...ends } = told;
  return ends;
};

/** Returns the columns of the player's row that come neither from `economy` nor from `company`. */
export const userFieldsOf = (path: string, reply: TrustedReply): ColumnsToWrite<'user_status'> => {
  // This `time_policy` means that the flight's time ends when the player reports the flight. The server then sends the new
  // career. After any other flight, the page itself adds the flight to the career.
  const countsFlights = path === V1_MUTATIONS.missionMaintenanceComplete || reply.settlement?.time_policy === 'COMPLETE_CLICK_V1';
  return {
    training_manual: reply.training_manual,
    pilot_rating_index: reply.pilot_rating_index,
    gacha_pity_count: reply.pity && JSON.stringify(reply.pity),
    ...(countsFlights && reply.career && careerFields(reply.career)),
  };
};

/** Returns the missions of hired crews that have ended with this reply. */
export const endedAiMissionsOf = (path: string, body: unknown, reply: TrustedReply): EndedAiMission[] => {
  const sessionId = textOrEmpty(fieldsOf(body).session_id);
  switch (path) {
    case V1_MUTATIONS.aiMissionCollect:
      if (!sessionId || reply.session_id !== sessionId) throw new Error('AI_COMPLETION_SESSION_MISMATCH');
      return [{ sessionId, state: 'DONE', settlement: reply.settlement, completedAt: reply.completed_flight?.completed_at }];
    case V1_MUTATIONS.aiMissionCancel:
    case V1_MUTATIONS.aiMissionReturnHub:
      return [{ sessionId, state: 'REMOVE' }];
    default:
      return (reply.cancelled_ai_session_ids ?? []).map((cancelled) => ({ sessionId: cancelled, state: 'REMOVE' }));
  }
};

/** Returns the server's ids of aircraft that the player has sold or returned, but not of those that their owner took back. */
export const soldAircraftOf = (path: string, { sale, instance_id }: TrustedReply): string[] =>
  [sale?.instance_id, path === V1_MUTATIONS.returnLeasedAircraft ? instance_id : undefined].filter((id) => id !== undefined);

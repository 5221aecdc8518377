/** For tests: describes the company of the save and that of the game server in the same way, so that they can be compared. */
import type { Database } from 'better-sqlite3';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { AiMissionRow } from '../../rules/records/autonomousMissions.ts';
import type { UserStatusRow } from '../../rules/records/player.ts';
import type { CompanyStateOnServer } from '../../rules/records/server/accountCalls.ts';
import type { ServerCrewMission } from '../../rules/records/server/autonomousCalls.ts';
import type { HiredEmployeeRow } from '../../rules/records/staff.ts';

const sorted = <Value>(values: readonly Value[]): Value[] =>
  [...values].sort((a, b) => (JSON.stringify(a) < JSON.stringify(b) ? -1 : 1));

/** The columns of the staff that have the same names in the save and on the server. */
const sameColumns = [
  'status',
  'grade',
  'current_level',
  'current_xp',
  'dup_cards',
  'enhancement_tier',
  'bonus_skill_id',
  'skill_reroll_count',
  'swap_slot_skill_id',
  'swap_slot_original_skill_id',
  'location_icao',
  'assigned_icao',
  'pilot_slot',
] satisfies readonly (keyof HiredEmployeeRow)[];
const pick = <Key extends string>(record: Readonly<Record<Key, unknown>>, keys: readonly Key[]) =>
  Object.fromEntries(keys.map((key) => [key, record[key]]));

export const describeServerCompany = (state: CompanyStateOnServer, sessions: readonly ServerCrewMission[]) => {
  const { economy, company } = state;
  return {
    player: {
      ...economy,
      version: undefined,
      last_settled_at: economy?.last_settled_at ?? '',
      office_level: company?.office_level,
      training_manual: company?.training_manual,
      pilot_rating_index: company?.pilot_rating_index,
      hub_transfer_used: Number(company?.hub_transfer_used),
      current_airport_icao: company?.current_airport_icao,
      pity: state.gacha_pity,
    },
    hubs: company?.hub ? [company.hub.icao] : [],
    visited: sorted(state.visited_airports),
    items: sorted(state.inventory.map(({ item_id, quantity }) => [item_id, quantity])),
    aircraft: sorted(
      state.aircraft.map((one) => ({
        id: one.instance_id,
        type: one.aircraft_type_id,
        registration: one.registration ?? '',
        place: one.location_icao,
        hours: [one.hobbs_hours, one.remaining_life_hours, one.max_life_hours],
        maintainedAt: one.last_maintenance_hobbs?.toFixed(2) ?? null,
        craft_grade: one.craft_grade,
        hub_visited: one.hub_visited_ever,
        transit: [one.transit_to_icao, one.transit_arrives_at],
        lease: one.lease && [one.lease.lease_due_at, one.lease.weekly_fee, one.lease.renewal_pending],
        isMaintained: one.maintenance_status === 'IN_MAINTENANCE',
        isFlying: sessions.some((session) => session.status === 'ACTIVE' && session.aircraft_instance_id === one.instance_id),
      })),
    ),
    staff: sorted(
      state.employees
        .filter(({ contract_status }) => contract_status === 'CONTRACTED')
        .map((one) => ({
          ...pick(one, sameColumns),
          id: one.instance_id,
          type: one.employee_type_id,
          role: one.role,
          rating: one.current_rating ?? '',
          aircraft: one.assigned_aircraft_instance_id,
        })),
    ),
    missions: sorted(
      sessions
        .filter(({ status }) => status === 'ACTIVE')
        .map((one) => [
          one.session_id,
          one.aircraft_instance_id,
          one.pilot_instance_id,
          one.dep_icao,
          one.arr_icao,
          one.total_sec,
        ]),
    ),
  };
};

export const describeSavedCompany = (db: Database): ReturnType<typeof describeServerCompany> => {
  const all = <Row>(table: string): Row[] => db.prepare<[], Row>(`SELECT * FROM ${table}`).all();
  const [user] = all<UserStatusRow>('user_status');
  const fleet = all<OwnedAircraftRow>('owned_aircraft');
  const staff = all<HiredEmployeeRow>('hired_employees');
  const aircraftId = (id: number | null) => fleet.find((one) => one.id === id)?.server_instance_id ?? null;
  const active = all<AiMissionRow>('ai_missions').filter(({ status }) => status === 'ACTIVE');
  if (!user) throw new Error('NO_GAME');
  return {
    player: {
      ...pick(user, ['balance', 'special_currency', 'loan_amount', 'xp', 'level', 'reputation', 'next_settlement_at']),
      ...pick(user, ['office_level', 'training_manual', 'pilot_rating_index', 'hub_transfer_used', 'current_airport_icao']),
      flight_seconds_acc: user.flight_seconds_accumulator,
      cycle_started_at: user.settlement_cycle_started_at ?? '',
      last_settled_at: user.last_interest_date,
      pity: JSON.parse(String(user.gacha_pity_count)),
    } as ReturnType<typeof describeServerCompany>['player'],
    hubs: db.prepare<[], string>('SELECT icao FROM hubs').pluck().all(),
    visited: sorted(db.prepare<[], string>('SELECT icao FROM visited_airports').pluck().all()),
    items: sorted(db.prepare<[], [string, number]>('SELECT item_id, quantity FROM inventory').raw().all()),
    aircraft: sorted(
      fleet.map((one) => ({
        id: one.server_instance_id ?? '',
        type: one.aircraft_id,
        registration: one.registration || one.reg,
        place: one.parked_icao,
        hours: [one.hobbs_hours, one.remaining_life_hours ?? 0, one.max_life_hours ?? 0],
        maintainedAt: one.last_maintenance_at,
        craft_grade: one.craft_grade,
        hub_visited: one.hub_visited,
        transit: [one.transit_to_icao, one.transit_server_arrives_at],
        lease: one.lease_due_at === null ? null : [one.lease_due_at, one.lease_weekly_fee ?? 0, one.lease_renewal_pending === 1],
        isMaintained: one.status === '정비중' && one.ai_status === 'MAINTENANCE',
        isFlying: one.ai_status === 'ON_MISSION_AI',
      })),
    ),
    staff: sorted(
      staff.map((one) => ({
        ...pick(one, sameColumns),
        id: one.server_instance_id ?? '',
        type: one.employee_id,
        role: one.role,
        rating: one.current_rating,
        aircraft: aircraftId(one.assigned_aircraft_id),
      })),
    ),
    missions: sorted(
      active.map((one) => [
        one.server_session_id ?? '',
        aircraftId(one.aircraft_own_id) ?? '',
        staff.find(({ hired_id }) => hired_id === one.pilot_hired_id)?.server_instance_id ?? '',
        one.from_icao,
        one.to_icao,
        one.total_sec,
      ]),
    ),
  };
};

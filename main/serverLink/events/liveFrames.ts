/** What the game server says over its event socket. Only what is right in every part is passed on. */
import type { GlobalEvent } from '../../../bridge/globalEvents.ts';
import { plainName } from '../../../rules/plainName.ts';
import type {
  LiveFlightDetails,
  LiveFlightRoute,
  LivePosition,
  LiveProfile,
  LiveServerFrame,
  LiveUser,
} from '../../../rules/records/liveUsers.ts';
import { missionTypes } from '../../../rules/records/mission.ts';
import { employeeGrades } from '../../../rules/records/staff.ts';
import { anything, readStored } from '../../../rules/shapes.ts';
import { type Fields, fieldsOf, isNumber } from '../../untypedFields.ts';

/** These two are for the main process itself. */
type OwnEventType = 'server_maintenance_updated' | 'reward_mails_updated';
export type ServerEvent = GlobalEvent | (Omit<GlobalEvent, 'type'> & { readonly type: OwnEventType });

const eventTypes: Readonly<Record<ServerEvent['type'], true>> = {
  competitive_contract_claimed: true,
  competitive_contract_released: true,
  competitive_batch_created: true,
  competitive_contract_reward_boosted: true,
  competitive_contract_started: true,
  competitive_contract_settled: true,
  competitive_contract_deadline_reconciled: true,
  rare_aircraft_acquired: true,
  rare_employee_recruited: true,
  world_event_started: true,
  world_event_updated: true,
  world_event_ended: true,
  server_maintenance_updated: true,
  reward_mails_updated: true,
};

const readJson = (text: string): Fields => fieldsOf(readStored(text, anything));

const isEventType = (type: unknown): type is ServerEvent['type'] => typeof type === 'string' && Object.hasOwn(eventTypes, type);

export const parseGlobalEvent = (text: string): ServerEvent | null => {
  const { schema_version, event_id, occurred_at, type, payload } = readJson(text);
  const isEvent = schema_version === 1 && typeof event_id === 'string' && typeof occurred_at === 'string';
  return isEvent && isEventType(type) && payload !== undefined ? { schema_version, event_id, occurred_at, type, payload } : null;
};

const refuse = (): never => {
  throw new Error('FRAME_INVALID');
};

const whole = (value: unknown, lowest = 0, highest = Number.MAX_SAFE_INTEGER): number =>
  Number.isSafeInteger(value) && Number(value) >= lowest && Number(value) <= highest ? Number(value) : refuse();
const within = (value: unknown, lowest: number, highest: number): number =>
  isNumber(value) && value >= lowest && value <= highest ? value : refuse();
const textOrNull = (value: unknown): string | null => (typeof value === 'string' || value === null ? value : refuse());
const nameOrNull = (value: unknown): string | null => plainName(textOrNull(value)) || null;
const oneOf = <Value extends string>(values: readonly Value[], value: unknown): Value =>
  values.find((known) => known === value) ?? refuse();
const airport = (value: unknown): string => (typeof value === 'string' && /^[A-Z0-9]{3,8}$/.test(value) ? value : refuse());
const record = (value: unknown): Fields =>
  typeof value === 'object' && value && !Array.isArray(value) ? fieldsOf(value) : refuse();
const list = <Entry>(value: unknown, read: (entry: Fields) => Entry): readonly Entry[] =>
  Array.isArray(value) ? value.map((entry) => read(record(entry))) : refuse();
/** Absent is null. */
const ifThere = <Value>(value: unknown, read: (value: unknown) => Value): Value | null => (value == null ? null : read(value));
/** Has to be told, be it null. */
const orNull = <Value>(value: unknown, read: (value: unknown) => Value): Value | null => (value === null ? null : read(value));

const orInvalid = <Value>(read: (value: unknown) => Value) => {
  return (value: unknown): Value | null => {
    try {
      return read(value);
    } catch {
      // Whoever asks for null gets it for everything that is wrong.
      return null;
    }
  };
};

const readRoute = (value: unknown): LiveFlightRoute => {
  const { dep_icao, arr_icao } = record(value);
  return { dep_icao: airport(dep_icao), arr_icao: airport(arr_icao) };
};

const readCopilot = (value: unknown): NonNullable<LiveFlightDetails['copilot']> => {
  const { name, grade, level, enhancement_tier } = record(value);
  if (typeof name !== 'string' || !name.trim() || name.length > 160) return refuse();
  const tier = enhancement_tier === undefined ? {} : { enhancement_tier: whole(enhancement_tier, 0, 4) };
  return {
    name: plainName(name),
    grade: oneOf(employeeGrades, grade),
    level: whole(level, 1, 10_000),
    ...tier,
  };
};

const readDetails = (value: unknown): LiveFlightDetails => {
  const { source, captain_level, mission_type, listed_reward, copilot } = record(value);
  return {
    source: oneOf(['general', 'global'], source),
    captain_level: orNull(captain_level, (level) => whole(level, 1, 10_000)),
    mission_type: oneOf(missionTypes, mission_type),
    listed_reward: orNull(listed_reward, (reward) => whole(reward)),
    copilot: orNull(copilot, readCopilot),
  };
};

export const parseLiveFlightRoute = orInvalid(readRoute);
export const parseLiveFlightDetails = orInvalid(readDetails);

const readPosition = (entry: Fields): LivePosition => {
  const heading = within(entry.heading, 0, 360);
  return {
    user_id: whole(entry.user_id, 1),
    latitude: within(entry.latitude, -90, 90),
    longitude: within(entry.longitude, -180, 180),
    heading: heading < 360 ? heading : refuse(),
    aircraft_name: nameOrNull(entry.aircraft_name),
    updated_at: whole(entry.updated_at),
    revision: whole(entry.revision),
  };
};

const readCompany = (entry: Fields) => ({
  profile_revision: whole(entry.profile_revision),
  reputation: ifThere(entry.reputation, (reputation) => within(reputation, 0, 100)),
  hub_icao: ifThere(entry.hub_icao, airport),
  company_name: nameOrNull(entry.company_name),
  captain_name: nameOrNull(entry.captain_name),
  route: ifThere(entry.route, readRoute),
  details: ifThere(entry.details, readDetails),
});

const readProfile = (entry: Fields): LiveProfile => ({
  user_id: whole(entry.user_id, 1),
  ...readCompany(entry),
  aircraft_name: nameOrNull(entry.aircraft_name),
  updated_at: whole(entry.updated_at),
});

const readUser = (entry: Fields): LiveUser => ({ ...readPosition(entry), ...readCompany(entry) });

const readLiveFrame = (text: unknown): LiveServerFrame => {
  const frame = readJson(String(text));
  const { kind } = frame;
  if (kind === 'live_user_removed') {
    return { kind, user_id: whole(frame.user_id, 1), updated_at: whole(frame.updated_at), revision: whole(frame.revision) };
  }
  if (kind !== 'live_users_snapshot' && kind !== 'live_users_delta') return refuse();
  const about = { self_user_id: whole(frame.self_user_id, 1), cursor: whole(frame.cursor) };
  if (kind === 'live_users_snapshot') return { kind, ...about, users: list(frame.users, readUser) };
  return { kind, ...about, profiles: list(frame.profiles, readProfile), positions: list(frame.positions, readPosition) };
};

export const parseLiveServerFrame: (text: string) => LiveServerFrame | null = orInvalid(readLiveFrame);

/** Reads the messages of the game server's event socket. A message is accepted only if every part of it is valid. */
import type { GlobalEvent } from '../../../bridge/serverEventsAndPlayerPositions.ts';
import type {
  LiveFlightDetails,
  LiveFlightRoute,
  LivePosition,
  LiveProfile,
  LiveServerFrame,
  LiveUser,
} from '../../../rules/records/messagesAboutOtherPlayers.ts';
import { missionTypes } from '../../../rules/records/mission.ts';
import { employeeGrades } from '../../../rules/records/staff.ts';
import { sanitiseName } from '../../../rules/sanitiseName.ts';
import {
  absentOr,
  anyObject,
  either,
  fits,
  fittingOrNull,
  listOf,
  nullIfAbsent,
  nullOr,
  numberWithin,
  oneOf,
  parseAndCheckJson,
  positiveWholeNumber,
  type Shape,
  shapeWithOnlyFields,
  text,
  unfitValueMarker,
  wholeNumberWithin,
} from '../../../rules/valueShapes.ts';

/** The events that the main process handles itself. The page doesn't get them. */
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

const isEventType = (type: unknown): type is ServerEvent['type'] => typeof type === 'string' && Object.hasOwn(eventTypes, type);

export const parseGlobalEvent = (frame: string): ServerEvent | null => {
  const { schema_version, event_id, occurred_at, type, payload } = parseAndCheckJson(frame, anyObject) ?? {};
  const isEvent = schema_version === 1 && typeof event_id === 'string' && typeof occurred_at === 'string';
  return isEvent && isEventType(type) && payload !== undefined ? { schema_version, event_id, occurred_at, type, payload } : null;
};

const wholeNumberFromZero = wholeNumberWithin(0, Infinity);
const airport: Shape<string> = (value) => (fits(text, value) && /^[A-Z0-9]{3,8}$/.test(value) ? value : unfitValueMarker);
const name: Shape<string | null> = (value) => (fits(nullOr(text), value) ? sanitiseName(value) || null : unfitValueMarker);

const route = shapeWithOnlyFields<LiveFlightRoute>({ dep_icao: airport, arr_icao: airport });

const copilot = shapeWithOnlyFields<NonNullable<LiveFlightDetails['copilot']>>({
  name: (value) => (fits(text, value) && value.trim() && value.length <= 160 ? sanitiseName(value) : unfitValueMarker),
  grade: oneOf(...employeeGrades),
  level: wholeNumberWithin(1, 10_000),
  enhancement_tier: absentOr(wholeNumberWithin(0, 4)),
});

const details = shapeWithOnlyFields<LiveFlightDetails>({
  source: oneOf('general', 'global'),
  captain_level: nullOr(wholeNumberWithin(1, 10_000)),
  mission_type: oneOf(...missionTypes),
  listed_reward: nullOr(wholeNumberFromZero),
  copilot: nullOr(copilot),
});

export const parseLiveFlightRoute = (value: unknown): LiveFlightRoute | null => fittingOrNull(route, value);
export const parseLiveFlightDetails = (value: unknown): LiveFlightDetails | null => fittingOrNull(details, value);

const player = { user_id: positiveWholeNumber, aircraft_name: name, updated_at: wholeNumberFromZero };

const position = {
  ...player,
  latitude: numberWithin(-90, 90),
  longitude: numberWithin(-180, 180),
  heading: (value: unknown) => (value === 360 ? unfitValueMarker : numberWithin(0, 360)(value)),
  revision: wholeNumberFromZero,
};

const company = {
  profile_revision: wholeNumberFromZero,
  reputation: nullIfAbsent(numberWithin(0, 100)),
  hub_icao: nullIfAbsent(airport),
  company_name: name,
  captain_name: name,
  route: nullIfAbsent(route),
  details: nullIfAbsent(details),
};

type Frame<Kind> = Extract<LiveServerFrame, { readonly kind: Kind }>;

const liveFrame = either(
  shapeWithOnlyFields<Frame<'live_user_removed'>>({
    kind: oneOf('live_user_removed'),
    user_id: positiveWholeNumber,
    updated_at: wholeNumberFromZero,
    revision: wholeNumberFromZero,
  }),
  shapeWithOnlyFields<Frame<'live_users_snapshot'>>({
    kind: oneOf('live_users_snapshot'),
    self_user_id: positiveWholeNumber,
    cursor: wholeNumberFromZero,
    users: listOf(shapeWithOnlyFields<LiveUser>({ ...position, ...company })),
  }),
  shapeWithOnlyFields<Frame<'live_users_delta'>>({
    kind: oneOf('live_users_delta'),
    self_user_id: positiveWholeNumber,
    cursor: wholeNumberFromZero,
    profiles: listOf(shapeWithOnlyFields<LiveProfile>({ ...player, ...company })),
    positions: listOf(shapeWithOnlyFields<LivePosition>(position)),
  }),
);

export const parseLiveServerFrame = (frame: string): LiveServerFrame | null => parseAndCheckJson(frame, liveFrame);

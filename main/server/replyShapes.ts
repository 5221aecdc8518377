/** What the parts of a server's reply must look like before anything of it is used. */

export type Shape = (value: unknown) => boolean;

export const record: Shape = (value) => typeof value === 'object' && value !== null && !Array.isArray(value);
export const text: Shape = (value) => typeof value === 'string' && value !== '';
export const number: Shape = Number.isFinite;
export const flag: Shape = (value) => typeof value === 'boolean';
export const list: Shape = Array.isArray;
/** Null counts as present. */
export const present: Shape = (value) => value !== undefined;

export const oneOf =
  (...values: readonly unknown[]): Shape =>
  (value) =>
    values.includes(value);

export const nullOr =
  (shape: Shape): Shape =>
  (value) =>
    value === null || shape(value);

export const absentOr =
  (shape: Shape): Shape =>
  (value) =>
    value === undefined || shape(value);

export const listOf =
  (shape: Shape): Shape =>
  (value) =>
    Array.isArray(value) && value.every(shape);

export const either =
  (...shapes: readonly Shape[]): Shape =>
  (value) =>
    shapes.some((shape) => shape(value));

/** Other fields are nobody's business. */
export const fields =
  (shapes: Readonly<Record<string, Shape>>): Shape =>
  (value) =>
    record(value) && Object.entries(shapes).every(([name, shape]) => shape((value as Record<string, unknown>)[name]));

const textOrNull = nullOr(text);

export const aircraft = fields({
  instance_id: text,
  aircraft_type_id: text,
  status: text,
  maintenance_status: text,
  location_icao: textOrNull,
  transit_to_icao: textOrNull,
  transit_arrives_at: textOrNull,
  transit_cause: textOrNull,
  hobbs_hours: number,
  remaining_life_hours: number,
  max_life_hours: number,
});

export const employee = fields({
  instance_id: text,
  employee_type_id: text,
  status: text,
  role: text,
  location_icao: textOrNull,
  assigned_icao: textOrNull,
  assigned_aircraft_instance_id: textOrNull,
  pilot_slot: textOrNull,
});

export const roster = listOf(employee);

export const economy = fields({
  balance: number,
  special_currency: number,
  version: number,
  loan_amount: number,
  xp: number,
  level: number,
  reputation: number,
  flight_seconds_acc: number,
  cycle_started_at: text,
  next_settlement_at: text,
  last_settled_at: textOrNull,
});

const place = fields({ instance_id: text, location_icao: text });

export const movement = fields({
  cause: text,
  destination_icao: text,
  user: nullOr(fields({ current_airport_icao: text })),
  aircraft: listOf(place),
  employees: listOf(place),
});

export const session = fields({ session_id: text, aircraft_instance_id: text, status: text });

export const company = fields({
  office_level: number,
  training_manual: number,
  pilot_rating_index: number,
  hub: nullOr(fields({ icao: text })),
});

export const inventory = listOf(fields({ item_id: text, quantity: number }));

/** What the log of aircraft operations records of a change. */
import type { OwnedAircraftRow } from '../records/aircraft.ts';

/** In the order of the log. */
export const AIRCRAFT_AUDIT_FIELDS = [
  'status',
  'ai_status',
  'parked_icao',
  'dealer_icao',
  'ferry_eta',
  'transit_from_icao',
  'transit_to_icao',
  'transit_started_at',
  'transit_eta',
  'hub_move_eta',
  'hub_move_reserved',
  'wait_after_mission',
  'dispatch_countdown_until',
  'hub_visited',
] as const satisfies readonly (keyof OwnedAircraftRow)[];

type AuditField = (typeof AIRCRAFT_AUDIT_FIELDS)[number];
type AuditValue = OwnedAircraftRow[AuditField] | boolean;

/** Fields that the aircraft doesn't have are left out. */
export type AircraftAuditSnapshot = Readonly<{ player_assigned: boolean } & Partial<Pick<OwnedAircraftRow, AuditField>>>;
export type AircraftAuditChanges = Partial<
  Record<keyof AircraftAuditSnapshot, Readonly<{ before: AuditValue | null; after: AuditValue | null }>>
>;

/** `playerAssigned`: it is the aircraft that the player flies. */
export const auditAircraftSnapshot = (
  aircraft: Partial<Pick<OwnedAircraftRow, AuditField>>,
  playerAssigned: boolean,
): AircraftAuditSnapshot => {
  const present = AIRCRAFT_AUDIT_FIELDS.filter((field) => aircraft[field] !== undefined);
  return { player_assigned: playerAssigned, ...Object.fromEntries(present.map((field) => [field, aircraft[field]])) };
};

/** A field that is absent on one side only counts as changed. */
export const auditChangedFields = (before: AircraftAuditSnapshot, after: AircraftAuditSnapshot): AircraftAuditChanges => {
  const changed = [...AIRCRAFT_AUDIT_FIELDS, 'player_assigned' as const].filter((field) => before[field] !== after[field]);
  return Object.fromEntries(changed.map((field) => [field, { before: before[field] ?? null, after: after[field] ?? null }]));
};

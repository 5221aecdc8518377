/** Founds a new company in the save, with a hub, an aircraft and an HR employee. */
import type { Database } from 'better-sqlite3';
import type { ReferenceQueries } from '../../reference/referenceQueries.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { UserStatusRow } from '../../rules/records/player.ts';
import type { HiredEmployeeRow } from '../../rules/records/staff.ts';
import { deleteAllRows, perCompanyTables } from './deleteAllRows.ts';
import { addHub } from './gameState/airportDataInSave.ts';
import { CURRENT_SAVE_SCHEMA_VERSION } from './saveSchemaVersion.ts';
import { insertColumns } from './writeRowsWithPermittedColumns.ts';

interface NewGame {
  readonly hubIcao: string;
  /** Whether the hub is a small airport, where the start is harder. */
  readonly isSmall: boolean;
  /** Such as "2026-05-04". */
  readonly today: string;
  readonly random: () => number;
}

const historyTables = ['flight_log', 'transaction_log', 'settlement_log', 'gacha_log', 'net_worth_history'];

/** Replaces the old company by a new one. If that fails, the old company stays. */
export const startNewGame = (gameState: Database, flightLog: Database, reference: CataloguesForNewGame, game: NewGame): void => {
  const found = gameState.transaction(() => {
    // `perCompanyTables` doesn't include `game_progress`, so what the page has stored there is kept.
    deleteAllRows(gameState, perCompanyTables);
    insertColumns(gameState, 'user_status', newPlayer(game));
    addHub(gameState, game.hubIcao);
    insertIfPossible(gameState, 'SP002', () => insertStarterAircraft(gameState, reference, game));
    insertIfPossible(gameState, 'HRM005', () => insertFirstEmployee(gameState, reference, game));
  });
  found.immediate();
  try {
    flightLog.transaction(deleteAllRows).immediate(flightLog, historyTables);
  } catch (error) {
    console.error('[NewGame] flight log:', error);
  }
};

export type CataloguesForNewGame = Pick<ReferenceQueries, 'aircraft' | 'employees'>;

/**
 * Inserts an aircraft or an employee. If that fails, the company is founded without it, and the mirror adds it once the server's
 * data arrives.
 */
const insertIfPossible = (db: Database, what: string, insert: () => void): void => {
  try {
    db.transaction(insert)();
  } catch (error) {
    // If SQLite has undone the whole transaction, as it does on a full disk, the new game has failed, and nothing more may be
    // written.
    if (!db.inTransaction) throw error;
    console.error(`[NewGame] ${what}:`, error);
  }
};

const newPlayer = ({ hubIcao, isSmall, today }: NewGame) =>
  ({
    id: 1,
    company_name: 'My Airline',
    balance: isSmall ? 110_000 : 100_000,
    current_airport_icao: hubIcao,
    reputation: 20,
    loan_amount: 0,
    last_interest_date: today,
    special_currency: 10,
    gacha_pity_count: 0,
    xp: 0,
    level: 1,
    active_mission_phase: 'IDLE',
    created_at: today,
    save_schema_version: CURRENT_SAVE_SCHEMA_VERSION,
    tutorial_step: 0,
  }) satisfies Partial<UserStatusRow>;

const insertStarterAircraft = (db: Database, { aircraft }: CataloguesForNewGame, { hubIcao, today, random }: NewGame): void => {
  const type = aircraft.getById('SP002');
  if (!type) return;
  const registration = `HL${1000 + Math.floor(random() * 9000)}`;
  const category = type.category ?? 'Single Piston';
  const lifeHours = type.total_life_hours ?? 175;
  insertColumns(db, 'owned_aircraft', {
    aircraft_id: 'SP002',
    name: type.display_name ?? 'Cessna 172',
    reg: registration,
    registration,
    type: category,
    category,
    size: type.size ?? 'small',
    range_nm: type.range_nm ?? 800,
    image_key: type.image_key ?? '',
    short_name: type.short_name ?? 'C172',
    max_pax: type.max_pax ?? 3,
    cargo_capacity_kg: type.cargo_capacity_kg ?? 100,
    base_life_weeks: type.base_life_weeks ?? 52,
    maintenance_cost: type.maintenance_cost ?? 900,
    crew_required: type.crew_required ?? 1,
    status: '대기중',
    parked_icao: hubIcao,
    reg_country: 'KR',
    reg_date: today,
    remaining_life_base: 52,
    remaining_life_bonus: 0,
    remaining_life_hours: lifeHours,
    max_life_hours: lifeHours,
    hobbs_hours: 0,
    last_maintenance_at: '0.00',
    hub_visited: 1,
    // With "IDLE", hired crews would fly the aircraft away at once.
    ai_status: 'AWAITING_APPROVAL',
    hub_move_reserved: 0,
    ai_status_backfilled: 1,
    life_hours_rebalanced_2026: 1,
    life_hours_rebalanced_2026_v2: 1,
  } satisfies Partial<Record<keyof OwnedAircraftRow, unknown>>);
};

const insertFirstEmployee = (db: Database, { employees }: CataloguesForNewGame, { hubIcao, today }: NewGame): void => {
  const employee = employees.getById('HRM005');
  if (!employee) return;
  insertColumns(db, 'hired_employees', {
    employee_id: 'HRM005',
    name: employee.name,
    name_kr: employee.name_kr,
    role: employee.role,
    grade: employee.grade,
    nationality: employee.nationality,
    gender: employee.gender ?? 'F',
    current_rating: '',
    current_level: 1,
    current_xp: 0,
    status: 'ASSIGNED',
    loyalty: 80,
    hired_at: today,
    last_paid_date: today,
    image_file: employee.image_file,
    init_rating: null,
    assigned_icao: hubIcao,
    location_icao: hubIcao,
    skills: JSON.stringify(employee.skills),
  } satisfies Partial<HiredEmployeeRow>);
};

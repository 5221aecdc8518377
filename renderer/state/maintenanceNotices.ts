/** Reports of finished maintenance that the player has not read yet. They are in the save: a restart loses none. */
import { useSyncExternalStore } from 'react';
import type { MaintenanceBreakdown } from '../../rules/fleet/maintenanceBreakdown.ts';
import type { EmployeeGrade, HiredEmployee } from '../../rules/records/staff.ts';
import { employeeGrade } from '../../rules/records/staffShapes.ts';
import { fields, flag, maybe, number, or, readStored, type Shape, soundOf, text } from '../../rules/shapes.ts';
import { getEmpName } from '../texts/recordTexts.ts';
import { gameProgressStorage } from './gameProgressStorage.ts';
import { hear, tell } from './windowEvents.ts';

export interface MaintenanceNoticeMechanic {
  readonly instanceId: string;
  readonly name: string;
  /** This and the next two are null for a mechanic of the airport. */
  readonly grade: EmployeeGrade | null;
  readonly level: number | null;
  readonly imageFile: string | null;
  readonly xpGained: number;
  /** He works for the airport. */
  readonly local: boolean;
}

export const noticeMechanic = (
  { server_instance_id, grade, image_file, ...employee }: HiredEmployee,
  { level = employee.current_level, xpGained = 0 }: { readonly level?: number; readonly xpGained?: number } = {},
): MaintenanceNoticeMechanic => ({
  instanceId: server_instance_id ?? '',
  name: getEmpName(employee) ?? '',
  grade,
  level,
  imageFile: image_file,
  xpGained,
  local: false,
});

export interface MaintenanceCompleteNotice extends MaintenanceBreakdown {
  readonly sessionId: string;
  readonly aircraftName: string;
  readonly aircraftRegistration: string;
  readonly aircraftCategory: string;
  /** A path, or a sign that stands for the aircraft. */
  readonly aircraftImage: string;
  readonly airportIcao: string;
  readonly airportName: string | null;
  readonly lifeExtendedHours: number;
  readonly instant: boolean;
  readonly instantMechanic?: MaintenanceNoticeMechanic | undefined;
  readonly mechanics: readonly MaintenanceNoticeMechanic[];
  readonly drops: readonly {
    readonly itemId: string;
    readonly name: string;
    readonly grade: string | null;
    /** The mechanics' skill that found it. */
    readonly source: string | null;
  }[];
  /** The player has seen who finished it at once. */
  readonly instantSkillAcknowledged?: boolean;
}

const MAINT_COMPLETE_NOTICE_KEY = 'wl_maintenance_complete_notices';

const amount = or(number, 0);
const name = or(text, '');

export const storedMechanic: Shape<MaintenanceNoticeMechanic> = fields<MaintenanceNoticeMechanic>({
  instanceId: name,
  name,
  grade: or(employeeGrade, null),
  level: or(number, null),
  imageFile: or(text, null),
  xpGained: amount,
  local: or(flag, false),
});

/** Earlier versions left out what they had nothing to tell of. */
const storedNotice = fields<MaintenanceCompleteNotice>({
  sessionId: text,
  aircraftName: name,
  aircraftRegistration: name,
  aircraftCategory: name,
  aircraftImage: name,
  airportIcao: name,
  airportName: or(text, null),
  lifeExtendedHours: amount,
  instant: or(flag, false),
  baseCost: amount,
  actualCost: amount,
  couponCostSaved: amount,
  baseTimeMin: amount,
  actualTimeMin: amount,
  couponTimeSavedMin: amount,
  instantSavedMin: amount,
  mechanicEffects: soundOf(fields({ source: name, costSaved: amount, timeSavedSec: amount, timeSavedMin: amount })),
  instantMechanic: maybe(storedMechanic),
  mechanics: soundOf(storedMechanic),
  drops: soundOf(fields({ itemId: name, name, grade: or(text, null), source: or(text, null) })),
  instantSkillAcknowledged: maybe(flag),
});

const parseNotices = (stored: string | null): readonly MaintenanceCompleteNotice[] =>
  readStored(stored, soundOf(storedNotice)) ?? [];

/** Oldest first. */
export const readMaintenanceCompleteNotices = (): readonly MaintenanceCompleteNotice[] =>
  parseNotices(gameProgressStorage.getItem(MAINT_COMPLETE_NOTICE_KEY));

/** Throws when the save refuses. */
export const writeMaintenanceCompleteNotices = (notices: readonly MaintenanceCompleteNotice[]): void => {
  if (notices.length > 0) gameProgressStorage.setItem(MAINT_COMPLETE_NOTICE_KEY, JSON.stringify(notices));
  else gameProgressStorage.removeItem(MAINT_COMPLETE_NOTICE_KEY);
  tell('wl:maintenance-notice-added');
};

/** One for each session, however often its end is told. */
export const enqueueMaintenanceCompleteNotice = (notice: MaintenanceCompleteNotice): void => {
  const notices = readMaintenanceCompleteNotices();
  if (notices.some(({ sessionId }) => sessionId === notice.sessionId)) return;
  writeMaintenanceCompleteNotices([...notices, notice]);
};

const subscribe = (listener: () => void): (() => void) => hear('wl:maintenance-notice-added', listener);

/** The one to be shown. */
export const useFirstNotice = (): MaintenanceCompleteNotice | undefined => {
  const stored = useSyncExternalStore(subscribe, () => gameProgressStorage.getItem(MAINT_COMPLETE_NOTICE_KEY));
  return parseNotices(stored)[0];
};

/** Keeps the reports of finished maintenance in the save until the player has read them. */
import { useSyncExternalStore } from 'react';
import type { MaintenanceCosts } from '../../rules/fleet/maintenanceCostsAndSavings.ts';
import type { EmployeeGrade, HiredEmployee } from '../../rules/records/staff.ts';
import { employeeGradeShape } from '../../rules/records/staffShapes.ts';
import {
  absentIfUnfit,
  fittingEntries,
  number,
  parseAndCheckJson,
  type Shape,
  shapeWithFields,
  text,
  trueOrFalse,
  withDefault,
} from '../../rules/valueShapes.ts';
import { getEmpName } from '../texts/staffAndItemNames.ts';
import { onEventWithinPage, sendEventWithinPage } from './eventsWithinPage.ts';
import { gameProgressStorage } from './gameProgressStorage.ts';

export interface MaintenanceNoticeMechanic {
  readonly instanceId: string;
  readonly name: string;
  /** `grade`, `level` and `imageFile` are null for a mechanic who works for the airport. */
  readonly grade: EmployeeGrade | null;
  readonly level: number | null;
  readonly imageFile: string | null;
  readonly xpGained: number;
  /** Whether the mechanic works for the airport, and not for the company. */
  readonly local: boolean;
}

export const toMechanicInNotice = (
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

export interface MaintenanceCompleteNotice extends MaintenanceCosts {
  readonly sessionId: string;
  readonly aircraftName: string;
  readonly aircraftRegistration: string;
  readonly aircraftCategory: string;
  /** The path of a picture, or an emoji. */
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
    /**
     * How the mechanics found this item for the player's inventory: the id of the skill that they needed, or "MAINTENANCE" if
     * they needed none. Null when this isn't known.
     */
    readonly source: string | null;
  }[];
  /** Whether the player has closed the message about the mechanic whose skill finished the maintenance instantly. */
  readonly instantSkillAcknowledged?: boolean;
}

const MAINT_COMPLETE_NOTICE_KEY = 'wl_maintenance_complete_notices';

const amount = withDefault(number, 0);
const name = withDefault(text, '');

export const mechanicInNoticeShape: Shape<MaintenanceNoticeMechanic> = shapeWithFields<MaintenanceNoticeMechanic>({
  instanceId: name,
  name,
  grade: withDefault(employeeGradeShape, null),
  level: withDefault(number, null),
  imageFile: withDefault(text, null),
  xpGained: amount,
  local: withDefault(trueOrFalse, false),
});

/** Earlier versions left out empty fields, so missing ones get an empty value here. */
const storedNotice = shapeWithFields<MaintenanceCompleteNotice>({
  sessionId: text,
  aircraftName: name,
  aircraftRegistration: name,
  aircraftCategory: name,
  aircraftImage: name,
  airportIcao: name,
  airportName: withDefault(text, null),
  lifeExtendedHours: amount,
  instant: withDefault(trueOrFalse, false),
  baseCost: amount,
  actualCost: amount,
  couponCostSaved: amount,
  baseTimeMin: amount,
  actualTimeMin: amount,
  couponTimeSavedMin: amount,
  instantSavedMin: amount,
  mechanicEffects: fittingEntries(
    shapeWithFields({ source: name, costSaved: amount, timeSavedSec: amount, timeSavedMin: amount }),
  ),
  instantMechanic: absentIfUnfit(mechanicInNoticeShape),
  mechanics: fittingEntries(mechanicInNoticeShape),
  drops: fittingEntries(shapeWithFields({ itemId: name, name, grade: withDefault(text, null), source: withDefault(text, null) })),
  instantSkillAcknowledged: absentIfUnfit(trueOrFalse),
});

const parseNotices = (stored: string | null): readonly MaintenanceCompleteNotice[] =>
  parseAndCheckJson(stored, fittingEntries(storedNotice)) ?? [];

/** Returns the reports, oldest first. */
export const readMaintenanceCompleteNotices = (): readonly MaintenanceCompleteNotice[] =>
  parseNotices(gameProgressStorage.getItem(MAINT_COMPLETE_NOTICE_KEY));

/** Stores the reports. Throws when the save refuses the change. */
export const writeMaintenanceCompleteNotices = (notices: readonly MaintenanceCompleteNotice[]): void => {
  if (notices.length > 0) gameProgressStorage.setItem(MAINT_COMPLETE_NOTICE_KEY, JSON.stringify(notices));
  else gameProgressStorage.removeItem(MAINT_COMPLETE_NOTICE_KEY);
  sendEventWithinPage('wl:maintenance-notice-added');
};

/** Adds the report, unless the save already holds one about the same maintenance. */
export const enqueueMaintenanceCompleteNotice = (notice: MaintenanceCompleteNotice): void => {
  const notices = readMaintenanceCompleteNotices();
  if (notices.some(({ sessionId }) => sessionId === notice.sessionId)) return;
  writeMaintenanceCompleteNotices([...notices, notice]);
};

const subscribe = (listener: () => void): (() => void) => onEventWithinPage('wl:maintenance-notice-added', listener);

/** Returns the oldest report, which is the next one to show. */
export const useNextMaintenanceNotice = (): MaintenanceCompleteNotice | undefined => {
  const stored = useSyncExternalStore(subscribe, () => gameProgressStorage.getItem(MAINT_COMPLETE_NOTICE_KEY));
  return parseNotices(stored)[0];
};

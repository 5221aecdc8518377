/** The levels of the company's office: how many aircraft each holds, and what it costs in dollars. */
import type { AirportType } from '../records/airports.ts';

export type OfficeLevel = {
  readonly level: number;
  readonly name: string;
  readonly emoji: string;
  readonly weeklyRent: number;
  /** How many aircraft the office can hold, whatever their size. */
  readonly capacityUnits: number;
  /** The level that the player needs for this office. */
  readonly requiredLevel: number;
  /** The price of the upgrade to the next level. */
  readonly upgradeCost: number;
  readonly bgImage: string;
};

const trailer: OfficeLevel = {
  level: 1,
  name: 'Retro RV',
  emoji: '🚐',
  weeklyRent: 0,
  capacityUnits: 5,
  requiredLevel: 0,
  upgradeCost: 500_000,
  bgImage: '/images/office/office_rv.png',
};

export const OFFICE_LEVELS: readonly OfficeLevel[] = [
  trailer,
  {
    level: 2,
    name: '소형 사무실',
    emoji: '🏠',
    weeklyRent: 50_000,
    capacityUnits: 7,
    requiredLevel: 10,
    upgradeCost: 1_000_000,
    bgImage: '/images/office/office_small.jpg',
  },
  {
    level: 3,
    name: '대형 사무실',
    emoji: '🏗️',
    weeklyRent: 200_000,
    capacityUnits: 12,
    requiredLevel: 25,
    upgradeCost: 200_000,
    bgImage: '/images/bgimage/office/lv3/office_day_calm.jpg',
  },
  {
    level: 4,
    name: '빌딩',
    emoji: '🏢',
    weeklyRent: 300_000,
    capacityUnits: 50,
    requiredLevel: 40,
    upgradeCost: 0,
    bgImage: '/images/office/office_building.png',
  },
];

/** Returns how many aircraft the office can hold. */
export const getOfficeAircraftCapacity = (officeLevel: number): number =>
  (OFFICE_LEVELS.find(({ level }) => level === officeLevel) ?? trailer).capacityUnits;

/** The weekly rent for one aircraft, before it is multiplied by `officeAirportGrade`. */
const officeAircraftRent = (officeLevel: number): number => ({ 1: 2_000, 2: 10_000, 3: 30_000 })[officeLevel] ?? 0;

const officeAirportGrade = (hubType?: AirportType | null): number => {
  if (hubType === 'large_airport') return 4;
  return hubType === 'medium_airport' ? 2 : 0;
};

export const officeWeeklyRent = (officeLevel: number, aircraftCount = 0, hubType?: AirportType | null): number => {
  const office = OFFICE_LEVELS.findLast(({ level }) => level <= officeLevel) ?? trailer;
  const aircraft = Math.max(0, Math.floor(aircraftCount));
  return office.weeklyRent + aircraft * officeAircraftRent(office.level) * officeAirportGrade(hubType);
};

/** Sorts and filters the board of competitive contracts, and writes its texts. */
import type { AirportType } from '../records/airports.ts';
import { contractAirportShape } from '../records/competitiveContractShapes.ts';
import type { CompetitiveContract, ContractAirport } from '../records/competitiveContracts.ts';
import type { ContractAircraftClass } from '../records/mission.ts';
import { fits } from '../valueShapes.ts';

/** The server puts new contracts on the board at this interval. */
export const COMPETITIVE_BOARD_REFRESH_MS = 30 * 60_000;

export const REQUIRED_CLASS_ORDER: Readonly<Record<ContractAircraftClass, number>> = {
  TURBOPROP: 0,
  MULTI_PISTON: 1,
  JET: 2,
  AIRLINER: 3,
};

/** The filters in the order of their buttons, which isn't the order of the classes. */
export const REQUIRED_CLASS_FILTERS = [
  { requiredClass: 'MULTI_PISTON', textKey: 'cmp_filter_multi_piston' },
  { requiredClass: 'TURBOPROP', textKey: 'cmp_filter_turboprop' },
  { requiredClass: 'JET', textKey: 'cmp_filter_jet' },
  { requiredClass: 'AIRLINER', textKey: 'cmp_filter_airliner' },
] as const satisfies readonly { requiredClass: ContractAircraftClass; textKey: string }[];

/** The labels of the airport types, which are the same in every language. */
export const AIRPORT_TYPE_LABEL: Readonly<Record<AirportType, string>> = {
  large_airport: 'Large',
  medium_airport: 'Medium',
  small_airport: 'Small',
};
/** The colour of the text and the border of an airport's badge. */
export const AIRPORT_TYPE_COLOR: Readonly<Record<AirportType, string>> = {
  large_airport: '#9b59b6',
  medium_airport: '#4a90d9',
  small_airport: '#27ae60',
};

export const airportType = (value: unknown): AirportType | null =>
  value === 'small_airport' || value === 'medium_airport' || value === 'large_airport' ? value : null;

export const isAirportDisplay = (value: unknown): value is ContractAirport => fits(contractAirportShape, value);

export const hasContractAirportDisplays = (
  contract: { readonly dep_airport: unknown; readonly arr_airport: unknown } | null,
): boolean => contract !== null && isAirportDisplay(contract.dep_airport) && isAirportDisplay(contract.arr_airport);

type SortField = 'reward' | 'class' | 'distance';
export type SortMode = `${SortField}-${'asc' | 'desc'}`;

export const toggleSortMode = (current: SortMode, field: SortField): SortMode =>
  current === `${field}-desc` ? `${field}-asc` : `${field}-desc`;

/**
 * Returns a function that compares two contracts, for sorting. `distanceNm` returns how far the player is from a contract's
 * departure airport. When sorted by distance, contracts at an unknown distance come last.
 */
export const compareContracts = (
  mode: SortMode,
  distanceNm: (contract: CompetitiveContract) => number | null,
): ((a: CompetitiveContract, b: CompetitiveContract) => number) => {
  const direction = mode.endsWith('-asc') ? 1 : -1;
  if (mode.startsWith('reward')) return (a, b) => direction * (a.current_base_reward - b.current_base_reward);
  if (mode.startsWith('class')) {
    return (a, b) => direction * (REQUIRED_CLASS_ORDER[a.required_class] - REQUIRED_CLASS_ORDER[b.required_class]);
  }
  return (a, b) => {
    const [nmA, nmB] = [distanceNm(a), distanceNm(b)];
    if (nmA === null || nmB === null) return Number(nmA === null) - Number(nmB === null);
    return direction * (nmA - nmB);
  };
};

export const toggleRequiredClassFilter = (
  classes: readonly ContractAircraftClass[],
  toggled: ContractAircraftClass,
): readonly ContractAircraftClass[] =>
  classes.includes(toggled) ? classes.filter((one) => one !== toggled) : [...classes, toggled];

/** Whether the contract's class is among the chosen filters. Without any filter, all contracts match. */
export const matchesRequiredClassFilters = (
  requiredClass: ContractAircraftClass,
  classes: readonly ContractAircraftClass[],
): boolean => !classes.length || classes.includes(requiredClass);

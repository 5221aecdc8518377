/** Filters and sorts the offers as the player has chosen. */
import { CATEGORY_ORDER } from '../../rules/missions/missionAirportsByAircraftClass.ts';
import type { MissionAircraftClass, MissionType } from '../../rules/records/mission.ts';
import type { OfferRowWithTimeLeft } from './boardRows.ts';

export type SortKey = 'distance' | 'reward' | 'remaining';

export interface BoardFilter {
  readonly types: readonly MissionType[];
  readonly categories: readonly MissionAircraftClass[];
  readonly sortBy: SortKey | null;
  readonly sortAsc: boolean;
}

export const noFilter: BoardFilter = { types: [], categories: [], sortBy: null, sortAsc: true };

export const hasFilter = ({ types, categories, sortBy }: BoardFilter): boolean =>
  types.length > 0 || categories.length > 0 || sortBy !== null;

export const toggleChoice = <Value>(chosen: readonly Value[], value: Value): readonly Value[] =>
  chosen.includes(value) ? chosen.filter((each) => each !== value) : [...chosen, value];

/** Sorts by the given key. Choosing the same key again reverses the order. */
export const chooseSortKey = (filter: BoardFilter, sortBy: SortKey): BoardFilter => ({
  ...filter,
  sortBy,
  sortAsc: filter.sortBy === sortBy ? !filter.sortAsc : true,
});

const sortValues: Readonly<Record<SortKey, (row: OfferRowWithTimeLeft) => number>> = {
  distance: ({ distNm }) => distNm,
  reward: ({ offer }) => offer.listedReward,
  remaining: ({ remainSec }) => remainSec,
};

/** Filters and sorts the offers. If the player has chosen no order, they are sorted by class. */
export const filterAndSortRows = (
  rows: readonly OfferRowWithTimeLeft[],
  { types, categories, sortBy, sortAsc }: BoardFilter,
): OfferRowWithTimeLeft[] => {
  const value = sortBy ? sortValues[sortBy] : ({ offer }: OfferRowWithTimeLeft) => CATEGORY_ORDER.indexOf(offer.resolvedCategory);
  const direction = sortBy && !sortAsc ? -1 : 1;
  return rows
    .filter(({ offer }) => types.length === 0 || types.includes(offer.missionType))
    .filter(({ offer }) => categories.length === 0 || categories.includes(offer.resolvedCategory))
    .sort((a, b) => direction * (value(a) - value(b)));
};

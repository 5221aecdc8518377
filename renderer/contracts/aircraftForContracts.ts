/** Works out which aircraft can take a contract, and why the player's aircraft can't. */
import { useEffect } from 'react';
import { create } from 'zustand';
import { isWornOut } from '../../rules/fleet/aircraftLifetimeAndSellPrice.ts';
import {
  type ContractRequirements,
  type competitiveCandidateEligibilityReason,
  competitiveEligibilityReason,
} from '../../rules/missions/aircraftUnsuitableForContract.ts';
import type { CatalogueAircraft, OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import type { TextKey } from '../texts/texts.ts';

type Types = readonly CatalogueAircraft[];

/**
 * All aircraft types, with the distance limits for contracts. Those in `useAircraftCatalogue` have the limits for ordinary
 * missions.
 */
const useTypes = create<{ readonly types: Types; readonly hasFailed: boolean }>(() => ({ types: [], hasFailed: false }));

/** Loads the aircraft types. Until they are loaded, `types` is empty. */
export const useContractAircraftTypes = () => {
  const known = useTypes();
  useEffect(() => {
    if (useTypes.getState().types.length > 0) return;
    window.aircraftAPI.getAll().then(
      (types) => useTypes.setState({ types, hasFailed: false }),
      () => useTypes.setState({ hasFailed: true }),
    );
  }, []);
  return known;
};

export const useAircraftAssignedToPlayer = () =>
  usePlayerStore(({ aircraft, assignedAircraftId }) => aircraft.find(({ id }) => id === assignedAircraftId));

interface EligibleType {
  readonly shortName: string;
  /** Whether the company has an aircraft of this type. */
  readonly isOwned: boolean;
}

/** Returns the short names of the aircraft types that meet the contract's requirements, and lists equal names only once. */
export const listEligibleTypes = (
  types: Types,
  contract: ContractRequirements,
  owned: readonly Pick<OwnedAircraftRow, 'aircraft_id'>[],
): readonly EligibleType[] => {
  const eligible = types.filter((aircraft) => aircraft.short_name && !competitiveEligibilityReason({ ...contract, aircraft }));
  const isOwned = ({ aircraft_id }: CatalogueAircraft) => owned.some((one) => one.aircraft_id === aircraft_id);
  return [...new Set(eligible.map(({ short_name }) => short_name))].map((shortName) => ({
    shortName,
    isOwned: eligible.some((type) => type.short_name === shortName && isOwned(type)),
  }));
};

/** Returns the text that says why the player's aircraft can't take the contract, or null when it can. */
export const explainUnsuitableAircraft = (
  aircraft: Pick<OwnedAircraftRow, 'status' | 'ai_status' | 'remaining_life_hours'> | undefined,
  reason: ReturnType<typeof competitiveCandidateEligibilityReason>,
): TextKey | null => {
  if (!aircraft) return 'miss_err_no_aircraft_detail';
  if (reason !== 'unavailable') return reason && `cmp_reason_${reason}`;
  if (aircraft.status === '정비중') return 'cmp_claim_maintenance';
  return aircraft.ai_status === 'GROUNDED' || isWornOut(aircraft) ? 'miss_err_grounded' : 'miss_err_on_air';
};

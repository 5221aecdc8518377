/** Which aircraft may fly a contract. */
import { useEffect } from 'react';
import { create } from 'zustand';
import { isWornOut } from '../../rules/fleet/airframe.ts';
import {
  type ContractRequirements,
  type competitiveCandidateEligibilityReason,
  competitiveEligibilityReason,
} from '../../rules/missions/competitiveEligibility.ts';
import type { CatalogueAircraft, OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import type { TextKey } from '../texts/texts.ts';

type Types = readonly CatalogueAircraft[];

/** With the distances of the catalogue: those of the company's own missions don't hold here. */
const useTypes = create<{ readonly types: Types; readonly hasFailed: boolean }>(() => ({ types: [], hasFailed: false }));

/** None until they are known. */
export const useContractTypes = () => {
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

export const useAssignedAircraft = () =>
  usePlayerStore(({ aircraft, assignedAircraftId }) => aircraft.find(({ id }) => id === assignedAircraftId));

interface EligibleType {
  readonly shortName: string;
  /** The company has one. */
  readonly isOwned: boolean;
}

/** Types of one short name count as one. */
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

/** Why the player's aircraft can't take the contract. */
export const tellMisfit = (
  aircraft: Pick<OwnedAircraftRow, 'status' | 'ai_status' | 'remaining_life_hours'> | undefined,
  reason: ReturnType<typeof competitiveCandidateEligibilityReason>,
): TextKey | null => {
  if (!aircraft) return 'miss_err_no_aircraft_detail';
  if (reason !== 'unavailable') return reason && `cmp_reason_${reason}`;
  if (aircraft.status === '정비중') return 'cmp_claim_maintenance';
  return aircraft.ai_status === 'GROUNDED' || isWornOut(aircraft) ? 'miss_err_grounded' : 'miss_err_on_air';
};

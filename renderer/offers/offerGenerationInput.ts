/** Reads what the offers of an airport depend on, such as the fleet and the dispatcher, and creates random offers. */

import { getDispatcherSkillVal } from '../../rules/missions/bestDispatcherForMission.ts';
import { toUppercaseAirportCodes } from '../../rules/missions/forbiddenRoutesAndVisitedAirports.ts';
import { createBoardOffers, type MissionBoardInput, planDestinationSearch } from '../../rules/missions/missionBoardOffers.ts';
import { buildDispatcherKey, isMissionCacheContextCurrent } from '../../rules/missions/storedOfferListValidity.ts';
import type { MissionCandidate, MissionGenerationContext } from '../../rules/records/mission.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useAircraftCatalogue, useAirports } from '../state/referenceData.ts';
import { pickCategoryCargoLabel } from './cargoLabels.ts';
import { findCompanyDispatcher } from './companyDispatcher.ts';

/**
 * Returns the airports where no mission begins or ends. If they can't be read, the set is empty, and the next call tries again.
 */
export const readExcludedAirports = async (): Promise<ReadonlySet<string>> => {
  const { icaos } = await window.airportsAPI.getMissionExclusions().catch(() => ({ icaos: [] }));
  return toUppercaseAirportCodes(icaos);
};

/** Returns what the offers depend on now, or null while the airport or the aircraft types aren't loaded. */
export const readOfferGenerationInput = async (exclusions: ReadonlySet<string>, isMerge: boolean) => {
  const { best, isEffective } = await findCompanyDispatcher();
  const { currentAirportIcao, hubIcaos, aircraft, assignedAircraftId } = usePlayerStore.getState();
  const airports = useAirports.getState();
  const airport = airports[currentAirportIcao];
  const { types: catalogue } = useAircraftCatalogue.getState();
  if (!airport || !catalogue) return null;

  const skill = (id: string): number => (isEffective ? getDispatcherSkillVal(best, id) : 0);
  const slotBonus = getDispatcherSkillVal(best, 'D03');
  const loadFactorFloor = skill('D09');
  const context: MissionGenerationContext = {
    dispatcherKey: buildDispatcherKey({ hubIcaos, slotBonus, isEffective, loadFactorFloor }),
    assignedAircraftId,
  };
  const input: MissionBoardInput = {
    airport,
    hubIcaos,
    hub: airports[hubIcaos[0] ?? ''] ?? null,
    fleet: aircraft,
    assignedAircraftId,
    catalogue,
    slotBonus,
    exclusions,
    isMerge,
    dispatcher: { d05CargoBonus: skill('D05'), d06PaxBonus: skill('D06'), d09LoadFactorFloor: loadFactorFloor },
  };
  return { icao: currentAirportIcao, context, input };
};
export type OfferGenerationInput = NonNullable<Awaited<ReturnType<typeof readOfferGenerationInput>>>;

export const createRandomOffers = async ({ input }: OfferGenerationInput): Promise<readonly MissionCandidate[]> => {
  const { bounds, zoom } = planDestinationSearch(input);
  const airports = await window.airportsAPI.queryBounds({ ...bounds, zoom });
  const sources = { now: Date.now(), rng: Math.random, pickCargoLabel: pickCategoryCargoLabel };
  // `createBoardOffers` returns null when the catalogue doesn't contain the type of the boarded aircraft.
  return createBoardOffers(input, airports, sources) ?? [];
};

type Board = Pick<OfferGenerationInput, 'icao' | 'context'>;

/** Whether the offers that were made for one board also suit the other. */
export const isSameBoard = (one: Board, other: Board | null): boolean =>
  one.icao === other?.icao && isMissionCacheContextCurrent(one.context, other.context);

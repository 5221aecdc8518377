/**
 * Settles a flight without the server. This happens only for a mission that the server doesn't know, while nobody is signed in.
 */
import { itemChanceBonus, rollItemDrop } from '../../rules/flight/itemsFoundOnMission.ts';
import { sumCrewSkill } from '../../rules/missions/combinedSkillsOfHiredPilots.ts';
import { calcRealFlightSeconds } from '../../rules/missions/flightPaySplitIntoShares.ts';
import { areSmugglersCaught, flightReputationChange } from '../../rules/missions/flightReputation.ts';
import type { ServerSettlement } from '../../rules/records/missionProgress.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { bringAircraftToArrival, findFlownAircraft } from './arrivalWithoutServer.ts';
import type { FlownFlight } from './flownFlight.ts';

const changeReputation = ({ landing, copilot, reputationDefence }: FlownFlight, isBusted: boolean): number => {
  const { reputation, addReputation } = usePlayerStore.getState();
  const { grade } = landing;
  const change = flightReputationChange(reputation, { grade, isCaught: isBusted, copilot, defence: reputationDefence });
  addReputation(change, { flat: true });
  return change;
};

const findItems = async ({ arrival, captain, copilot }: FlownFlight): Promise<readonly string[]> => {
  const catalogue = await window.itemsAPI.getAll();
  const crew = [captain, copilot];
  const drops = rollItemDrop(
    { isoCountry: arrival?.iso_country ?? null, isoRegion: arrival?.iso_region ?? null },
    {
      p04: sumCrewSkill(crew, 'P04'),
      p05: sumCrewSkill(crew, 'P05'),
      level: itemChanceBonus(usePlayerStore.getState().level),
    },
    catalogue,
    Math.random,
  );
  return drops;
};

export const calculateActualFlightSeconds = ({ timing, reportedAt, flightMin, plannedHours }: FlownFlight): number =>
  calcRealFlightSeconds({ ...timing, nowMs: reportedAt, fallbackActualFlightHours: flightMin / 60 || plannedHours });

export const settleWithoutServer = async (flight: FlownFlight): Promise<ServerSettlement> => {
  const { mission, captain, copilot, distanceNm, type, settlement } = flight;
  const drops = await findItems(flight).catch(() => []);
  const isBusted = areSmugglersCaught(mission.missionType, [captain, copilot], Math.random);
  const reputation_delta = changeReputation(flight, isBusted);
  usePlayerStore.getState().setCurrentAirport(mission.arrival);
  const aircraft = findFlownAircraft(flight);
  const way = { arrival: mission.arrival, distanceNm, cruiseSpeedKts: type.cruiseKts };
  if (aircraft) bringAircraftToArrival(aircraft, { ...way, captain, copilot });
  const special_granted = mission.isCompetitive
    ? 0
    : usePlayerStore.getState().addFlightSeconds(calculateActualFlightSeconds(flight));
  return { ...settlement, reputation_delta, smuggling_busted: isBusted, drops, special_granted };
};

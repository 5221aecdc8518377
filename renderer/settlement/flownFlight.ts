/** Collects everything that counts for the pay of a flight, as it was when the player reported it. */
import { airportFees } from '../../rules/airports/airportFees.ts';
import { buildXp } from '../../rules/flight/missionXp.ts';
import { canComputeRewardWithoutServer, resolveMissionBaseReward } from '../../rules/missions/baseRewardByAircraftCategory.ts';
import { resolveMissionDispatcher } from '../../rules/missions/bestDispatcherForMission.ts';
import { calcIncomeFromPlayerFlight } from '../../rules/missions/flightPay.ts';
import { calcRealFlightSeconds, calcRewardAddedByCrew } from '../../rules/missions/flightPaySplitIntoShares.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { FlightReportedToServer, ServerSettlement } from '../../rules/records/missionProgress.ts';
import { getAssignedHrSkillValue } from '../../rules/staff/assignedHrStaff.ts';
import { findFlownOwnAircraft } from '../flight/airportAndAircraftLookups.ts';
import { resolveFlightCrew } from '../flight/flightCrew.ts';
import { currentLandingGrade, identifyLandingAircraft } from '../flight/landingGrades.ts';
import { distanceBetweenAirportsNm, useUnsavedFlightState } from '../flight/unsavedFlightState.ts';
import { findMissionAircraftCapabilities } from '../flight/useMissionAircraftCapabilities.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useAircraftCatalogue } from '../state/referenceData.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { getCachedMetar } from '../weather/metarCache.ts';

/**
 * Returns the current data of the flight, to be stored with the player's report. Otherwise the flight time would go on until the
 * server's answer.
 */
export const captureFlightReport = (): FlightReportedToServer => {
  const { landingDetection, rewardTiming: timing, settlementPrep } = useMissionStore.getState();
  const { touchdownAircraft = identifyLandingAircraft() } = landingDetection;
  // `currentLandingGrade` gets milder if the player reaches a higher level after the landing. So the grade that is paid counts.
  const grade = settlementPrep.settlement?.landing_grade ?? currentLandingGrade();
  return { at: Date.now(), grade, landing: { ...landingDetection, touchdownAircraft }, timing };
};

/**
 * Returns the minutes since the take-off. A passed check ride can be reported after other flights, so only half an hour of the time
 * since then counts for it, at most.
 */
const countFlightMinutes = ({ isCheckRide }: ActiveMission, { at, landing, timing }: FlightReportedToServer): number => {
  const { flightStartAt } = landing;
  if (flightStartAt === null) return 0;
  if (!isCheckRide) return Math.max(0, at - flightStartAt) / 60_000;
  return calcRealFlightSeconds({ ...timing, depGreenAt: flightStartAt, nowMs: at, fallbackActualFlightHours: 0 }) / 60;
};

const whatWasFlown = (mission: ActiveMission) => {
  const { employees } = useStaffStore.getState();
  const flight = useUnsavedFlightState.getState();
  const report = useMissionStore.getState().report ?? captureFlightReport();
  const { at, grade, landing, timing } = report;
  const type = findMissionAircraftCapabilities(mission, flight.requiredType, useAircraftCatalogue.getState().types);
  const distanceNm = distanceBetweenAirportsNm(flight) ?? 0;
  const landed = landing.touchdownAircraft ? { ...landing.touchdownAircraft, matched: true } : flight.recognised;
  return {
    mission,
    ...resolveFlightCrew(mission, employees),
    dispatcher: resolveMissionDispatcher(mission, employees),
    departure: flight.departure,
    arrival: flight.arrival,
    /** The aircraft that was recognised at the landing. */
    landed,
    /**
     * The company's aircraft that was flown. It is kept here, because a leased aircraft might be returned to its owner before the
     * flight is logged.
     */
    own: findFlownOwnAircraft(mission, landed),
    landing: {
      grade,
      /** Feet per minute at the touchdown, 0 when not measured. */
      fpm: landing.touchdownFpm,
      isUpward: landing.touchdownFpmPositive === true,
    },
    type,
    distanceNm,
    plannedHours: distanceNm / type.cruiseKts,
    flightMin: countFlightMinutes(mission, report),
    reportedAt: at,
    timing,
    weather: {
      departure: getCachedMetar(mission.departure)?.flightCat ?? null,
      arrival: getCachedMetar(mission.arrival)?.flightCat ?? null,
    },
    isSecondLeg: mission.isRoundTrip === true && mission.leg === 2,
  };
};

type Flown = ReturnType<typeof whatWasFlown>;

const reckonMoney = (flown: Flown) => {
  const { mission, type, captain, copilot, dispatcher } = flown;
  const { level, hubIcaos } = usePlayerStore.getState();
  const { settlement: priced } = useMissionStore.getState().settlementPrep;
  const { rewardCategory: category } = type;
  return calcIncomeFromPlayerFlight(
    {
      ...flown,
      missionType: mission.missionType,
      variation: mission.variation ?? 1,
      loadFactor: mission.loadFactor ?? 0.85,
      aircraft: { ...type, category },
      crew: { pilots: [captain, copilot], dispatcher },
      playerLevel: level,
      // The server's price is used as soon as it is known, because the server might follow newer rules than this program.
      priceFare: (fare) =>
        priced?.base_reward ??
        (canComputeRewardWithoutServer(mission) ? resolveMissionBaseReward(mission, fare, { now: getUtcNow(), category }) : fare),
      isFromHub: mission.departure === hubIcaos[0],
      isCompetitive: mission.isCompetitive === true,
      fuelCouponDisc: mission.fuelCouponDisc ?? 0,
    },
    { rng: Math.random },
  );
};

const reckonXp = ({ mission, distanceNm, type, weather, landing, timing }: Flown) => {
  const flight = {
    departureWeather: weather.departure,
    arrivalWeather: weather.arrival,
    landingGrade: landing.grade,
    timing: timing.xpTiming,
    distanceNm,
    cruiseSpeedKts: type.cruiseKts,
  };
  return buildXp(mission, flight, getAssignedHrSkillValue(useStaffStore.getState().employees, 'H04'));
};

/**
 * Collects what is known about the flight, and computes its pay by the same rules as the server. The page needs this pay to
 * explain the server's amounts, and to show a result when no server settles the flight.
 */
export const readFlownFlight = (mission: ActiveMission) => {
  const flown = whatWasFlown(mission);
  const { arrival, type, captain, copilot } = flown;
  const money = reckonMoney(flown);
  const { baseReward, pilotPayMult, dispatcherPayBonus, rates } = money;
  const xp = reckonXp(flown);
  const fees = airportFees(arrival, type);
  const settlement: ServerSettlement = {
    base_reward: baseReward,
    region_bonus: money.regionBonus,
    continent_bonus: money.continentBonus,
    weather_bonus: money.weatherBonus,
    airport_bonus_after_premium: money.airportBonusAfterPremium,
    reward_after_premium: money.rewardAfterPremium,
    is_critical: money.isCritical,
    fuel_cost: money.fuelCost,
    landing_fee: fees.landing,
    lighting_fee: fees.lighting,
    net_earned: money.netEarned,
    reputation_delta: 0,
    xp_gained: xp.xpGained,
    xp_base: xp.xpBase,
    xp_booster_bonus: Math.max(0, xp.xpGained - xp.xpBase),
  };
  return {
    ...flown,
    rates,
    settlement,
    dispatcherPayBonus,
    reputationDefence: money.d12RepDefense,
    crewAmounts: calcRewardAddedByCrew({
      baseReward,
      captain,
      copilot,
      pilotPayMult,
      dispatcherPayBonus,
      missionType: mission.missionType,
      rewardCategory: type.rewardCategory,
      levelBonus: rates.levelPay,
    }),
  };
};

export type FlownFlight = ReturnType<typeof readFlownFlight>;

/**
 * Computes line by line what a flown mission earns, in whole dollars, for the server that pays it and the page that explains it.
 */
import type { FlightCategory, MissionType } from '../records/mission.ts';
import { calcReward } from './baseRewardByAircraftCategory.ts';
import { calcDispatcherPayBonus, type Dispatcher } from './bestDispatcherForMission.ts';
import {
  crewSkillDiscountFactor,
  type Pilots,
  sumCrewP0P,
  sumCrewPayBonus,
  sumCrewSkill,
} from './combinedSkillsOfHiredPilots.ts';
import { calcFuelCost, getRegionRewardMult } from './payAndFuelCostByRegion.ts';

/** The factors for bad weather at one end of the flight, and at both ends. The worst weather comes first. */
const badWeather: readonly (readonly [FlightCategory, oneEnd: number, bothEnds: number])[] = [
  ['LIFR', 1.8, 2],
  ['IFR', 1.3, 1.5],
  ['MVFR', 1.1, 1.2],
];

type KnownWeather = FlightCategory | '' | null | undefined;

/** Returns the factor by which bad weather raises the pay. Weather that isn't known counts as good. */
export const calcWeatherMult = (departure: KnownWeather, arrival: KnownWeather): number => {
  for (const [category, oneEnd, bothEnds] of badWeather) {
    if (departure === category && arrival === category) return bothEnds;
    if (departure === category || arrival === category) return oneEnd;
  }
  return 1;
};

export const calcArrivalAirportBonus = (baseReward: number, airportType: string | null | undefined): number =>
  Math.round(baseReward * ({ small_airport: 0.5, medium_airport: 0.1 }[airportType ?? ''] ?? 0));

/** The skill that raises the pay for departures from each continent. */
const PILOT_CONTINENT_SKILL: Readonly<Record<string, string>> = {
  AF: 'P22',
  AS: 'P23',
  EU: 'P24',
  NA: 'P25',
  OC: 'P26',
  SA: 'P27',
};

/** Everything on which the pay of a flight depends. Rates and discounts are fractions. */
export interface MissionSettlementInput {
  readonly distNm: number;
  readonly missionType: MissionType;
  readonly variation: number;
  readonly loadFactor: number;
  readonly category: string;
  readonly maxPax?: number | null;
  readonly cargoCapKg?: number | null;
  /** The base reward, if it isn't the computed fare. */
  readonly baseRewardOverride?: number | null;
  readonly crew: { readonly pilots: Pilots; readonly dispatcher?: Dispatcher | null };
  readonly env: {
    readonly arrIsoCountry?: string | null;
    readonly arrLon?: number | null;
    readonly depIsoCountry?: string | null;
    readonly depContinent?: string | null;
    readonly depWeatherCat?: KnownWeather;
    readonly arrWeatherCat?: KnownWeather;
  };
  readonly premiumRewardMultiplier: number;
  readonly actualFlightHours: number;
  /** The fuel consumption in litres per hour. */
  readonly fuelBurnLph: number;
  /** Whether this is the second leg of a round trip. Its pay covers both legs. */
  readonly isRoundTrip?: boolean;
  readonly fuelCouponDisc?: number;
  /** The fuel discount for the region and the hub. */
  readonly fuelDiscRate?: number;
  /** `extraPilotPayPct` is what the player's level adds to the pay, and `extraFuelDiscMult` is the level's fuel discount. */
  readonly extraPilotPayPct?: number;
  readonly extraFuelDiscMult?: number;
  /**
   * "additive" adds the bonuses up instead of multiplying them. Only missions that hired crews fly alone are paid in this way.
   */
  readonly rewardBonusMode?: 'additive';
  /** What the player's level adds to the pay of a hired crew. Only used with the additive mode. */
  readonly extraBaseBonusPct?: number;
  /** The type of the arrival airport, which brings a bonus. Not used with the additive mode. */
  readonly playerArrivalAirportType?: string | null;
}

export const calcMissionSettlement = (input: MissionSettlementInput, { rng }: { readonly rng: () => number }) => {
  const { category, missionType, isRoundTrip = false, premiumRewardMultiplier: premium, env } = input;
  const { pilots, dispatcher } = input.crew;
  const isAdditive = input.rewardBonusMode === 'additive';

  const baseReward =
    input.baseRewardOverride ??
    calcReward(input.distNm, missionType, input.variation, input.loadFactor, category, input.maxPax, input.cargoCapKg);
  const shareOfBase = (share: number): number => Math.round(baseReward * share);

  const regionMult = getRegionRewardMult(env.arrIsoCountry, env.arrLon);
  const regionBonus = shareOfBase(regionMult - 1);
  const weather = calcWeatherMult(env.depWeatherCat, env.arrWeatherCat);
  const weatherMult = weather > 1 ? weather + sumCrewSkill(pilots, 'P13') : weather;
  const weatherBonus = shareOfBase(weatherMult - 1);
  const continentBonus = shareOfBase(sumCrewSkill(pilots, PILOT_CONTINENT_SKILL[env.depContinent ?? ''] ?? ''));

  const p0pBonus = sumCrewP0P(pilots);
  const pilotPayMult = 1 + p0pBonus + sumCrewPayBonus(pilots, category, missionType) + (input.extraPilotPayPct ?? 0);
  const { payBonus: dispatcherPayBonus, d12RepDefense } = calcDispatcherPayBonus(dispatcher, isRoundTrip, env.depContinent);
  const pilotSkillBonus = shareOfBase(pilotPayMult - 1);
  const dispatcherSkillBonus = isAdditive
    ? shareOfBase(dispatcherPayBonus)
    : Math.round(baseReward * pilotPayMult * dispatcherPayBonus);
  const skillMult = isAdditive ? pilotPayMult + dispatcherPayBonus : (1 + dispatcherPayBonus) * pilotPayMult;
  const skillBonus = isAdditive ? pilotSkillBonus + dispatcherSkillBonus : shareOfBase(skillMult - 1);
  const levelBonus = isAdditive ? shareOfBase(input.extraBaseBonusPct ?? 0) : 0;

  // On a round trip, only `baseCore` is paid for both legs. Every other bonus is paid once.
  const baseCore = baseReward + regionBonus + continentBonus;
  const earnedCore = isRoundTrip ? Math.round(baseCore * 2 * 1.2) : baseCore;
  const airportBonus = isAdditive ? 0 : calcArrivalAirportBonus(baseReward, input.playerArrivalAirportType);
  const rewardBeforeAirport = earnedCore + weatherBonus + skillBonus + levelBonus;
  const rewardBeforePremium = rewardBeforeAirport + airportBonus;
  const premiumBonus = isAdditive ? shareOfBase(premium - 1) : 0;
  const rewardAfterPremium = isAdditive ? rewardBeforePremium + premiumBonus : Math.round(rewardBeforePremium * premium);
  const airportBonusAfterPremium = airportBonus && rewardAfterPremium - Math.round(rewardBeforeAirport * premium);

  const fullFuelCost = calcFuelCost(input.actualFlightHours, input.fuelBurnLph, env.depIsoCountry, env.depContinent);
  const rawFuel = Math.round(fullFuelCost * crewSkillDiscountFactor(pilots, 'P01') * (1 - (input.fuelCouponDisc ?? 0)));
  const fuelCost = Math.round(rawFuel * (1 - (input.fuelDiscRate ?? 0)) * (1 - (input.extraFuelDiscMult ?? 0)));

  const p07Critical = sumCrewSkill(pilots, 'P07');
  const isCritical = p07Critical > 0 && rng() < p07Critical;
  const criticalReward = isCritical ? rewardAfterPremium : 0;

  return {
    baseReward,
    regionMult,
    regionBonus,
    weatherMult,
    weatherBonus,
    continentBonus,
    airportBonus,
    airportBonusAfterPremium,
    p0pBonus,
    pilotPayMult,
    dispatcherPayBonus,
    d12RepDefense,
    skillMult,
    skillBonus,
    pilotSkillBonus,
    dispatcherSkillBonus,
    levelBonus,
    premiumBonus,
    criticalBonus: isAdditive ? criticalReward : 0,
    baseCore,
    earnedCore,
    rewardBeforePremium,
    rewardAfterPremium,
    rawFuel,
    fuelCost,
    p07Critical,
    isCritical,
    /** Negative when the fuel cost more than the flight earned. */
    netEarned: rewardAfterPremium + criticalReward - fuelCost,
  };
};

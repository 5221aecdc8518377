/** Computes the pay of a flight, for the server that pays it and the page that explains it. */
import type { Airport } from '../records/airports.ts';
import type { FlightCategory, MissionType } from '../records/mission.ts';
import type { MoneyCouponEffects } from '../records/missionCoupons.ts';
import { fuelDiscount, missionRewardBonus, staffIncomeBonus } from '../staff/playerLevelBonuses.ts';
import { applyCashRewardPolicy, calcReward, cashRewardPolicyAt } from './baseRewardByAircraftCategory.ts';
import { passengerMissionTypes } from './passengerAndCargoCapacity.ts';
import { getRegionRewardMult } from './payAndFuelCostByRegion.ts';
import { calcMissionSettlement, type MissionSettlementInput } from './settlement.ts';

type Place = Pick<Airport, 'iso_country' | 'continent' | 'lon' | 'type'>;

interface Flight {
  readonly missionType: MissionType;
  readonly loadFactor: number;
  readonly distanceNm: number;
  /** Null for an airport that isn't known. */
  readonly departure: Place | null;
  readonly arrival: Place | null;
  /** Null counts as good weather. */
  readonly weather: { readonly departure: FlightCategory | null; readonly arrival: FlightCategory | null };
  readonly aircraft: {
    readonly category: string;
    readonly maxPax: number | null;
    readonly cargoCapKg: number | null;
    readonly premiumMultiplier: number | null | undefined;
    readonly cruiseKts: number;
    readonly litresPerHour: number;
  };
  readonly crew: MissionSettlementInput['crew'];
  readonly playerLevel: number;
}

interface Fare {
  readonly variation: number;
  /**
   * Returns the base reward for a computed fare. A contract has a fixed reward instead, and jets and airliners earn only a part
   * of the fare.
   */
  readonly priceFare: (fare: number) => number;
  /** The mission type whose fare is paid. If absent, it is `missionType`. */
  readonly fareType?: MissionType;
}

interface PlayersFlight extends Flight, Fare, MoneyCouponEffects {
  readonly isFromHub: boolean;
  readonly isCompetitive: boolean;
  /** Whether this is the second leg of a round trip. */
  readonly isSecondLeg?: boolean;
}

type Chance = Readonly<{ rng: () => number }>;

const HUB_FUEL_DISCOUNT = 0.05;

/** Makes it a type error to pass coupons in `flight`, where they would be ignored. Their effects belong in `extras`. */
type NoCoupons = { readonly [effect in keyof MoneyCouponEffects]?: never };

const settle = (
  flight: Omit<Flight, 'playerLevel'> & Fare & NoCoupons,
  extras: Partial<MissionSettlementInput>,
  chance: Chance,
) => {
  const { distanceNm, missionType, variation, loadFactor, departure, arrival, weather, aircraft, crew } = flight;
  const { category, maxPax, cargoCapKg } = aircraft;
  const fareType = flight.fareType ?? missionType;
  const fare = calcReward(distanceNm, fareType, variation, loadFactor, category, maxPax, cargoCapKg);
  return calcMissionSettlement(
    {
      distNm: distanceNm,
      missionType,
      variation,
      loadFactor,
      category,
      baseRewardOverride: flight.priceFare(fare),
      crew,
      env: {
        arrIsoCountry: arrival?.iso_country ?? null,
        arrLon: arrival?.lon ?? null,
        depIsoCountry: departure?.iso_country ?? null,
        depContinent: departure?.continent ?? null,
        depWeatherCat: weather.departure,
        arrWeatherCat: weather.arrival,
      },
      premiumRewardMultiplier: aircraft.premiumMultiplier ?? 1,
      actualFlightHours: distanceNm / aircraft.cruiseKts,
      fuelBurnLph: aircraft.litresPerHour,
      ...extras,
    },
    chance,
  );
};

/**
 * Returns the pay of the player's flight. `rates` in the result tells how the region, the hub and the player's level have changed
 * the pay.
 */
export const calcIncomeFromPlayerFlight = (
  { isFromHub, isCompetitive, isSecondLeg = false, fuelCouponDisc, playerLevel, ...flight }: PlayersFlight,
  chance: Chance,
) => {
  const { arrival } = flight;
  const region = getRegionRewardMult(arrival?.iso_country, arrival?.lon) - 1;
  const rates = { region, isFromHub, levelPay: missionRewardBonus(playerLevel), levelFuelDiscount: fuelDiscount(playerLevel) };
  const extras = {
    isRoundTrip: isSecondLeg,
    fuelCouponDisc,
    fuelDiscRate: isFromHub ? Math.min(region + HUB_FUEL_DISCOUNT, 1) : region,
    extraPilotPayPct: rates.levelPay,
    extraFuelDiscMult: rates.levelFuelDiscount,
    playerArrivalAirportType: isCompetitive ? null : (arrival?.type ?? null),
  };
  return { ...settle(flight, extras, chance), rates };
};

/** Returns the pay of a flight that a hired crew flew alone. The rules that were in force at `startedAt` apply. */
export const calcIncomeFromCrewFlight = (
  { playerLevel, startedAt, ...flight }: Flight & { readonly startedAt: string },
  chance: Chance,
) => {
  const { category } = flight.aircraft;
  const priceFare = (fare: number) => applyCashRewardPolicy(fare, 'ai', category, cashRewardPolicyAt(startedAt));
  const extras = { rewardBonusMode: 'additive', extraBaseBonusPct: staffIncomeBonus(playerLevel) } as const;
  // A crew that flies alone gets no surcharge: a VIP pays the same fare as any passenger.
  const fareType = passengerMissionTypes.includes(flight.missionType) ? 'PAX' : 'Cargo';
  return settle({ ...flight, fareType, variation: 1, priceFare }, extras, chance);
};

/** What counts for the pay of a flight: the server pays by it, and the page explains the sum by it. */
import type { Airport } from '../records/airports.ts';
import type { FlightCategory, MissionType } from '../records/mission.ts';
import type { MoneyCoupons } from '../records/missionCoupons.ts';
import { fuelDiscount, missionRewardBonus, staffIncomeBonus } from '../staff/playerPerks.ts';
import { passengerTypes } from './capacity.ts';
import { getRegionRewardMult } from './regionRates.ts';
import { applyCashRewardPolicy, calcReward, cashRewardPolicyAt } from './reward.ts';
import { calcMissionSettlement, type MissionSettlementInput } from './settlement.ts';

type Place = Pick<Airport, 'iso_country' | 'continent' | 'lon' | 'type'>;

interface Flight {
  readonly missionType: MissionType;
  readonly loadFactor: number;
  readonly distanceNm: number;
  /** Null for an airport that isn't known. */
  readonly departure: Place | null;
  readonly arrival: Place | null;
  /** Null counts as good. */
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
  /** What the base is in place of the fare, by contract or by the rules of the time. */
  readonly priceFare: (fare: number) => number;
  /** Whose fare is paid. Absent: that of the mission's own type. */
  readonly fareType?: MissionType;
}

interface PlayersFlight extends Flight, Fare, MoneyCoupons {
  readonly isFromHub: boolean;
  readonly isCompetitive: boolean;
  /** The second leg of a round trip. */
  readonly isSecondLeg?: boolean;
}

type Chance = Readonly<{ rng: () => number }>;

const HUB_FUEL_DISCOUNT = 0.05;

/** What a coupon does is among the extras: one that came along with the flight would count for nothing. */
type NoCoupons = { readonly [effect in keyof MoneyCoupons]?: never };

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

/** With the rates that place, hub and level of the player have brought, as fractions. */
export const settlePlayersFlight = (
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

/** Of a crew that flew alone. `startedAt` decides by which rules it is paid. */
export const settleCrewFlight = (
  { playerLevel, startedAt, ...flight }: Flight & { readonly startedAt: string },
  chance: Chance,
) => {
  const { category } = flight.aircraft;
  const priceFare = (fare: number) => applyCashRewardPolicy(fare, 'ai', category, cashRewardPolicyAt(startedAt));
  const extras = { rewardBonusMode: 'additive', extraBaseBonusPct: staffIncomeBonus(playerLevel) } as const;
  // Without the surcharges of the board: a VIP pays for his seat like everybody else.
  const fareType = passengerTypes.includes(flight.missionType) ? 'PAX' : 'Cargo';
  return settle({ ...flight, fareType, variation: 1, priceFare }, extras, chance);
};

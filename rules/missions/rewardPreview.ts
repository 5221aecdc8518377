/** Estimates line by line what an offer will earn. The game server computes the real pay from the flight as it was flown. */
import { airportFees } from '../airports/airportFees.ts';
import type { Airport, AirportWithRunways } from '../records/airports.ts';
import type { ActiveMission } from '../records/mission.ts';
import { missionRewardBonus } from '../staff/playerLevelBonuses.ts';
import type { SkilledEmployee } from '../staff/skillEffectByLevelAndTier.ts';
import type { ServerMs } from '../times.ts';
import { calcReward, resolveMissionBaseReward } from './baseRewardByAircraftCategory.ts';
import { calcDispatcherPayBonus, type Dispatcher } from './bestDispatcherForMission.ts';
import { crewSkillDiscountFactor, type Pilots, sumCrewP0P, sumCrewPayBonus } from './combinedSkillsOfHiredPilots.ts';
import { calcFuelCost, getRegionRewardMult } from './payAndFuelCostByRegion.ts';
import { calcArrivalAirportBonus } from './settlement.ts';

export interface RewardPreviewInput {
  /**
   * The mission, with the effects of its coupons. If the server has signed the mission, the rules from that time decide its pay.
   */
  readonly mission: ActiveMission;
  readonly distanceNm: number;
  readonly departure: Pick<Airport, 'iso_country' | 'continent'>;
  readonly arrival: Pick<AirportWithRunways, 'iso_country' | 'lon' | 'type' | 'runways'>;
  /** The aircraft type for which the offer's pay is computed. */
  readonly type: {
    readonly category: string;
    readonly maxPax: number | null;
    readonly cargoCapKg: number | null;
    readonly premiumMultiplier: number;
  };
  readonly playerLevel: number;
  readonly captain: SkilledEmployee | null;
  readonly copilot: SkilledEmployee | null;
  /** Null when no dispatcher serves the flight. */
  readonly dispatcher: Dispatcher | null;
  readonly litresPerHour: number;
  readonly cruiseKts: number;
  readonly mtowLbs: number | null;
}

/** One part of the pay, as a fraction of the base reward and in dollars. */
interface Share {
  readonly rate: number;
  readonly amount: number;
}

export interface RewardPreview {
  readonly base: number;
  readonly airportBonus: number;
  readonly region: Share;
  readonly player: Share;
  readonly captain: Share;
  readonly copilot: Share;
  readonly dispatcher: Share;
  readonly reward: number;
  readonly fuelCost: number;
  /** The dollars that the fuel coupon saves. */
  readonly fuelSaved: number;
  /** Both fees are charged with the weekly settlement, not with the flight. */
  readonly landingFee: number;
  readonly lightingFee: number;
  readonly net: number;
}

/** Whether the weekly fees use up everything that the flight has earned. */
export const feesExceedPay = ({
  net,
  landingFee,
  lightingFee,
}: Pick<RewardPreview, 'net' | 'landingFee' | 'lightingFee'>): boolean => net <= landingFee + lightingFee;

export const previewMissionReward = (input: RewardPreviewInput, clock: { readonly now: ServerMs }): RewardPreview => {
  const { mission, distanceNm, departure, arrival, type } = input;
  const { missionType, variation = 1, loadFactor = 0.85, isRoundTrip = false, fuelCouponDisc = 0 } = mission;
  const { category } = type;

  const fare = calcReward(distanceNm, missionType, variation, loadFactor, category, type.maxPax, type.cargoCapKg);
  const base = resolveMissionBaseReward(mission, fare, { ...clock, category });
  const shareOfBase = (rate: number): Share => ({ rate, amount: Math.round(base * rate) });

  const payRate = (pilots: Pilots): number => sumCrewP0P(pilots) + sumCrewPayBonus(pilots, category, missionType);

  const crew = [input.captain, input.copilot];
  const region = shareOfBase(getRegionRewardMult(arrival.iso_country, arrival.lon) - 1);
  const player = shareOfBase(missionRewardBonus(input.playerLevel));
  const captain = shareOfBase(payRate([input.captain]));
  const crewRate = payRate(crew) + player.rate;
  const crewBonus = shareOfBase(crewRate).amount;
  // The copilot gets the rest, so that the rounded amounts add up to `crewBonus`.
  const copilot = { rate: payRate([input.copilot]), amount: crewBonus - player.amount - captain.amount };
  const { payBonus } = calcDispatcherPayBonus(input.dispatcher, isRoundTrip, departure.continent);
  const dispatcher = { rate: payBonus, amount: Math.round(base * (1 + crewRate) * payBonus) };

  const oneWay = base + region.amount + crewBonus + dispatcher.amount;
  const airportBonus = mission.isCompetitive ? 0 : calcArrivalAirportBonus(base, arrival.type);
  const reward = Math.round(((isRoundTrip ? Math.round(oneWay * 2 * 1.2) : oneWay) + airportBonus) * type.premiumMultiplier);

  const hours = distanceNm / input.cruiseKts;
  const fuel =
    calcFuelCost(hours, input.litresPerHour, departure.iso_country, departure.continent) * crewSkillDiscountFactor(crew, 'P01');
  const fuelCost = Math.round(fuel * (1 - fuelCouponDisc));
  const fees = airportFees(arrival, { category, mtowLbs: input.mtowLbs });
  return {
    base,
    airportBonus,
    region,
    player,
    captain,
    copilot,
    dispatcher,
    reward,
    fuelCost,
    fuelSaved: Math.round(fuel) - fuelCost,
    landingFee: fees.landing,
    lightingFee: fees.lighting,
    net: reward - fuelCost,
  };
};

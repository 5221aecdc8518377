/** What an offer would bring, line by line, before it is flown. The game server pays by the flight itself. */
import { airportFees } from '../airports/airportFees.ts';
import type { Airport, AirportWithRunways } from '../records/airports.ts';
import type { ActiveMission } from '../records/mission.ts';
import { missionRewardBonus } from '../staff/playerPerks.ts';
import type { SkilledEmployee } from '../staff/skillValue.ts';
import type { ServerMs } from '../times.ts';
import { crewSkillDiscountFactor, type Pilots, sumCrewP0P, sumCrewPay } from './crewSkills.ts';
import { calcDispatcherPayBonus, type Dispatcher } from './dispatcher.ts';
import { calcFuelCost, getRegionRewardMult } from './regionRates.ts';
import { calcReward, resolveMissionBaseReward } from './reward.ts';
import { calcArrivalAirportBonus } from './settlement.ts';

export interface RewardPreviewInput {
  /** With what its coupons do. Once it is signed, its fare follows the policy that it was signed under. */
  readonly mission: ActiveMission;
  readonly distanceNm: number;
  readonly departure: Pick<Airport, 'iso_country' | 'continent'>;
  readonly arrival: Pick<AirportWithRunways, 'iso_country' | 'lon' | 'type' | 'runways'>;
  /** The type that the offer is priced for. */
  readonly type: {
    readonly category: string;
    readonly maxPax: number | null;
    readonly cargoCapKg: number | null;
    readonly premiumMultiplier: number;
  };
  readonly playerLevel: number;
  readonly captain: SkilledEmployee | null;
  readonly copilot: SkilledEmployee | null;
  /** Null when nobody takes care of the flight. */
  readonly dispatcher: Dispatcher | null;
  readonly litresPerHour: number;
  readonly cruiseKts: number;
  readonly mtowLbs: number | null;
}

/** Somebody's share of the pay: a fraction of the base, and dollars. */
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
  /** By the coupon. */
  readonly fuelSaved: number;
  /** Both fees are charged with the weekly settlement, not with the flight. */
  readonly landingFee: number;
  readonly lightingFee: number;
  readonly net: number;
}

/** Whether the week's end leaves nothing of what a flight has brought. */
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

  const payRate = (pilots: Pilots): number => sumCrewP0P(pilots) + sumCrewPay(pilots, category, missionType);

  const crew = [input.captain, input.copilot];
  const region = shareOfBase(getRegionRewardMult(arrival.iso_country, arrival.lon) - 1);
  const player = shareOfBase(missionRewardBonus(input.playerLevel));
  const captain = shareOfBase(payRate([input.captain]));
  const crewRate = payRate(crew) + player.rate;
  const crewBonus = shareOfBase(crewRate).amount;
  // The rest, so that the three add up to what is paid.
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

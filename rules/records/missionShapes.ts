/** Reads stored missions and their progress. A field of the wrong type counts as missing, and unknown fields are kept. */
import {
  absentIfUnfit,
  anyObject,
  listOf,
  nonEmptyText,
  nullOr,
  number,
  oneOf,
  recordOf,
  type Shape,
  shapeWithFields,
  text,
  trueOrFalse,
  withDefault,
} from '../valueShapes.ts';
import type { Position } from './columnTypes.ts';
import {
  type ActiveMission,
  type CrewSnapshot,
  type DispatcherSnapshot,
  type LeasedAircraftMissionAcceptance,
  type MissionCandidate,
  missionTypes,
} from './mission.ts';
import { buildSpentCoupons } from './missionCoupons.ts';
import type {
  FlightTimesForReward,
  LandingDetection,
  MissionProgressParts,
  ServerSettlement,
  StoredMissionProgress,
} from './missionProgress.ts';
import type { CheckRideStatus } from './player.ts';

/**
 * Accepts any string that isn't empty, because a newer version might have saved a value that this version doesn't know. Check the
 * value before you use it.
 */
const anyWord = <T extends string>(otherwise: T) => withDefault(nonEmptyText, otherwise) as Shape<T>;
const someWord = absentIfUnfit(nonEmptyText) as Shape<never>;

// Earlier versions stored the id as a number.
const id: Shape<string> = (value) => (typeof value === 'number' ? String(value) : withDefault(text, '')(value));

/** Reads a stored offer. Fields that earlier versions didn't store get a default, or are left out. */
export const storedOfferShape: Shape<MissionCandidate> = shapeWithFields<MissionCandidate>({
  id: nonEmptyText,
  departure: nonEmptyText,
  arrival: nonEmptyText,
  missionType: oneOf(...missionTypes),
  aircraftCategory: anyWord('Single'),
  loadFactor: withDefault(number, 0.85),
  variation: withDefault(number, 0.9375),
  appearOffsetMin: absentIfUnfit(number),
  durationOffsetMin: absentIfUnfit(number),
  cargoLabel: absentIfUnfit(text),
  createdAt: absentIfUnfit(text),
  isHubReturn: absentIfUnfit(trueOrFalse),
  isRoundTrip: absentIfUnfit(trueOrFalse),
  loadFactorReturn: absentIfUnfit(number),
});

/**
 * Keeps the readable fields of a damaged snapshot. If `state` can't be read, it becomes "SYNC_REQUIRED", so that the main process
 * determines the crew again.
 */
const crewSnapshot = shapeWithFields<CrewSnapshot>({
  version: absentIfUnfit(number) as Shape<1>,
  state: withDefault(oneOf('CONFIRMED', 'SYNC_REQUIRED'), 'SYNC_REQUIRED'),
  locked: withDefault(trueOrFalse, false),
  aircraftLocalId: withDefault(number, 0),
  aircraftInstanceId: withDefault(nonEmptyText, null),
  captainHiredId: withDefault(number, null),
  captainInstanceId: withDefault(nonEmptyText, null),
  copilotHiredId: withDefault(number, null),
  copilotInstanceId: withDefault(nonEmptyText, null),
});

const leaseAcceptance = shapeWithFields<LeasedAircraftMissionAcceptance>({
  offer_id: text,
  aircraft_instance_id: text,
  request_id: text,
  accepted_at: text,
  ...buildSpentCoupons(() => withDefault(text, null)),
});

const dispatcherSnapshot = shapeWithFields<DispatcherSnapshot>({
  instance_id: text,
  name: withDefault(text, ''),
  name_kr: withDefault(text, ''),
  name_jp: withDefault(text, null),
  member: shapeWithFields<DispatcherSnapshot['member']>({
    grade: anyWord('C'),
    level: withDefault(number, 1),
    tier: withDefault(number, 0),
    skills: withDefault(listOf(text), []),
    skill_values: withDefault(recordOf(number), {}),
    skill_grades: absentIfUnfit(anyObject) as Shape<undefined>,
  }),
});

const someNumber = absentIfUnfit(number);
const someText = absentIfUnfit(text);
const someFlag = absentIfUnfit(trueOrFalse);
const numberOrNull = absentIfUnfit(nullOr(number));

const flagOrNull = absentIfUnfit(nullOr(trueOrFalse));
const amount = withDefault(number, 0);
const partOf = <Part extends object>(shapes: { readonly [Name in keyof Part]-?: Shape<Part[Name] | undefined> }) =>
  absentIfUnfit(shapeWithFields<Partial<Part>>(shapes as never));

export const activeMissionShape: Shape<ActiveMission> = shapeWithFields<ActiveMission>({
  id,
  departure: withDefault(text, ''),
  arrival: withDefault(text, ''),
  title: withDefault(text, ''),
  description: withDefault(text, ''),
  missionType: anyWord('PAX'),
  aircraftCategory: anyWord('Single'),
  reward: withDefault(number, 0),
  loadFactor: someNumber,
  variation: someNumber,
  appearOffsetMin: someNumber,
  durationOffsetMin: someNumber,
  cargoLabel: someText,
  createdAt: someText,
  isHubReturn: someFlag,
  isRoundTrip: someFlag,
  loadFactorReturn: someNumber,
  resolvedCategory: someWord,
  rewardCategory: someWord,
  cruiseSpeedKts: numberOrNull,
  maxPax: numberOrNull,
  assignedAircraft: absentIfUnfit(nullOr(shapeWithFields({ id: number, aircraft_id: text }))),
  cargoCapKg: numberOrNull,
  fuelBurnLph: someNumber,
  premiumRewardMultiplier: someNumber,
  listedReward: someNumber,
  isCheckRide: someFlag,
  checkRideRatingIndex: someNumber,
  isCompetitive: someFlag,
  isUnderground: someFlag,
  undergroundEmailId: numberOrNull,
  token: someText,

  offerId: someText,
  expiresAt: someText,
  cashPolicyVersion: someText,
  dispatcherSnapshot: absentIfUnfit(nullOr(dispatcherSnapshot)),

  competitiveContractId: someText,
  competitiveClaimRequestId: someText,
  competitiveCreatedAt: someText,
  competitiveClaimedAt: someText,
  competitiveClaimedAircraftInstanceId: someText,
  competitiveDepartureDeadlineAt: someText,
  competitiveClaimVisibleUntil: someText,
  competitiveStartedAt: absentIfUnfit(nullOr(text)),
  competitiveRequiredClass: someWord,
  competitiveRequiredPax: numberOrNull,
  competitiveRequiredCargoKg: numberOrNull,
  competitiveReferenceAircraftId: someText,
  competitiveDistanceNm: someNumber,
  competitiveExpectedDurationSec: someNumber,
  competitiveBaseReward: someNumber,
  competitiveBaseRewardOverride: someNumber,
  competitiveCompetitionMultiplier: someNumber,
  competitiveTemplateId: someText,
  competitiveGenerationVarsJson: absentIfUnfit(nullOr(text)),

  expectedNetProfit: numberOrNull,
  fuelCouponDisc: someNumber,
  xpBoostMult: someNumber,
  selectedAircraftId: someNumber,
  captainHiredId: numberOrNull,
  copilotHiredId: numberOrNull,
  crewSnapshot: absentIfUnfit(crewSnapshot),
  leaseAcceptance: absentIfUnfit(leaseAcceptance),
  leg: absentIfUnfit(oneOf(2)),
  landingGradeLeg1: someWord,
  expectedWeather: absentIfUnfit(nullOr(shapeWithFields({ departure: nullOr(anyWord('VFR')), arrival: nullOr(anyWord('VFR')) }))),
});

const position = shapeWithFields<Position>({ lat: number, lon: number });
const positionOrNull = absentIfUnfit(nullOr(position));

const settlement = shapeWithFields<ServerSettlement>({
  time_policy: someText,
  flight_time_sec: someNumber,
  credited_sec: someNumber,
  base_reward: amount,
  region_bonus: amount,
  continent_bonus: amount,
  weather_bonus: amount,
  airport_bonus: someNumber,
  airport_bonus_after_premium: someNumber,
  reward_after_premium: someNumber,
  is_critical: withDefault(trueOrFalse, false),
  fuel_cost: amount,
  landing_fee: amount,
  lighting_fee: amount,
  net_earned: amount,
  reputation_delta: amount,
  xp_gained: amount,
  xp_base: someNumber,
  xp_booster_bonus: someNumber,
  xp_skill_bonus: someNumber,
  xp_skill_source: absentIfUnfit(
    nullOr(shapeWithFields({ employee_type_id: text, bonus_pct: number, name: someText, name_kr: someText })),
  ),
  player_xp_bonus: someNumber,
  discovery_xp: someNumber,
  discovery_airport_icao: absentIfUnfit(nullOr(text)),
  special_granted: someNumber,
  smuggling_busted: someFlag,
  drops: absentIfUnfit(listOf(text)),
  txn_id: someText,
  landing_grade: absentIfUnfit(nullOr(anyWord('Good'))),
  dep_weather: absentIfUnfit(nullOr(anyWord('VFR'))),
  maintenance: absentIfUnfit(shapeWithFields({ progress_ratio: someNumber })),
});

const landingDetection = shapeWithFields<Partial<LandingDetection>>({
  prevOnGround: flagOrNull,
  flightStartAt: numberOrNull,
  touchdownFpm: someNumber,
  touchdownFpmPositive: someFlag,
  touchdownGForce: numberOrNull,
  touchdownValid: someFlag,
  touchdownAircraft: absentIfUnfit(shapeWithFields({ aircraft_id: text, category: anyWord('Single Piston') })),
  seenAircraft: absentIfUnfit(shapeWithFields({ title: text, atcModel: text })),
  crashDetected: someFlag,
  crashForgiven: someFlag,
  crashDetectedAt: someNumber,
  crashArmedAt: someNumber,
});

const rewardTiming = shapeWithFields<Partial<FlightTimesForReward>>({
  depGreenAt: numberOrNull,
  completeBtnActivatedAt: numberOrNull,
  lastConnAt: numberOrNull,
  xpTiming: absentIfUnfit(shapeWithFields({ started: trueOrFalse, elapsedSec: number, settledSec: nullOr(number) })),
});

/** Reads the progress of a mission from the save. In old saves, whole parts or single fields can be missing. */
export const missionProgressShape: Shape<StoredMissionProgress> = shapeWithFields<StoredMissionProgress>({
  climbState: partOf<MissionProgressParts['climbState']>({ belowSince: numberOrNull, latched: someFlag }),
  landingBgm: partOf<MissionProgressParts['landingBgm']>({
    prevOnGround: flagOrNull,
    touchdownAt: numberOrNull,
    played: someFlag,
    musicPlayed: someFlag,
  }),
  landingDetection: absentIfUnfit(landingDetection),
  missionGForce: partOf<MissionProgressParts['missionGForce']>({
    maxObserved: someNumber,
    maxFpmObserved: someNumber,
    elapsedStarted: someFlag,
    elapsedSeconds: someNumber,
    maxObservedElapsedSeconds: numberOrNull,
    maxFpmElapsedSeconds: numberOrNull,
    landingFpmElapsedSeconds: numberOrNull,
  }),
  rewardTiming: absentIfUnfit(rewardTiming),
  weatherSnapshots: absentIfUnfit(shapeWithFields({ departure: (): null => null, arrival: (): null => null })),
  settlementPrep: partOf<MissionProgressParts['settlementPrep']>({
    requested: someFlag,
    ready: someFlag,
    settlement: absentIfUnfit(nullOr(settlement)),
    blockedCode: absentIfUnfit(nullOr(text)),
    isPayRefused: someFlag,
    isPaid: someFlag,
    confirmedAt: someNumber,
  }),
  flightValidation: partOf<MissionProgressParts['flightValidation']>({
    totalFlownNm: someNumber,
    takeoffPosition: positionOrNull,
    lastNormalPosition: positionOrNull,
    nearestNm: someNumber,
    lastValidatedAt: numberOrNull,
    disconnectedAt: numberOrNull,
    lastGroundSpeedKts: someNumber,
    lastSimRate: someNumber,
    checkpointAt: numberOrNull,
    restartWindowAnchorAt: numberOrNull,
    firstTakeoffAt: someNumber,
    invalidated: someFlag,
  }),
  preflightGraceRemainingSec: someNumber,
  preflightGraceExpiresAt: numberOrNull,
  postArrivalGraceRemainingSec: someNumber,
  postArrivalGraceGranted: someFlag,
  postArrivalGraceStartedAt: numberOrNull,
  aiProgressBlockedByInvalidResume: someFlag,
  fuelAircraftTypeId: someText,
  report: absentIfUnfit(
    nullOr(shapeWithFields({ at: number, grade: anyWord('Good'), landing: landingDetection, timing: rewardTiming })),
  ),
});

export const checkRideStatusShape: Shape<CheckRideStatus> = shapeWithFields<CheckRideStatus>({
  status: oneOf('ACTIVE'),
  mission: shapeWithFields<CheckRideStatus['mission']>({
    offerToken: nonEmptyText,
    ratingIndex: amount,
    ratingName: anyWord('Single'),
    fee: amount,
    departureIcao: withDefault(text, ''),
    arrivalIcao: withDefault(text, ''),
    allowedCategories: withDefault(listOf(anyWord('Single Piston')), []),
    offerId: withDefault(text, ''),
    offerExpiresAt: withDefault(text, ''),
  }),
});

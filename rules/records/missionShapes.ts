/** Reads stored missions and their progress. A field of the wrong type counts as missing, and unknown fields are kept. */
import { fields, flag, listOf, maybe, nullOr, number, oneOf, or, record, recordOf, type Shape, text, word } from '../shapes.ts';
import type { Position } from './columns.ts';
import {
  type ActiveMission,
  type CrewSnapshot,
  type DispatcherSnapshot,
  type LeaseAcceptance,
  type MissionCandidate,
  missionTypes,
} from './mission.ts';
import { spentCoupons } from './missionCoupons.ts';
import type {
  LandingDetection,
  MissionProgressParts,
  RewardTiming,
  ServerSettlement,
  StoredMissionProgress,
} from './missionProgress.ts';
import type { CheckRideStatus } from './player.ts';

/**
 * Accepts any string that isn't empty, because a newer version might have saved a value that this version doesn't know. Check the
 * value before you use it.
 */
const anyWord = <T extends string>(otherwise: T) => or(word, otherwise) as Shape<T>;
const someWord = maybe(word) as Shape<never>;

// Earlier versions stored the id as a number.
const id: Shape<string> = (value) => (typeof value === 'number' ? String(value) : or(text, '')(value));

/** Reads a stored offer. Fields that earlier versions didn't store get a default, or are left out. */
export const storedCandidate: Shape<MissionCandidate> = fields<MissionCandidate>({
  id: word,
  departure: word,
  arrival: word,
  missionType: oneOf(...missionTypes),
  aircraftCategory: anyWord('Single'),
  loadFactor: or(number, 0.85),
  variation: or(number, 0.9375),
  appearOffsetMin: maybe(number),
  durationOffsetMin: maybe(number),
  cargoLabel: maybe(text),
  createdAt: maybe(text),
  isHubReturn: maybe(flag),
  isRoundTrip: maybe(flag),
  loadFactorReturn: maybe(number),
});

/**
 * Keeps the readable fields of a damaged snapshot. If `state` can't be read, it becomes "SYNC_REQUIRED", so that the main process
 * determines the crew again.
 */
const crewSnapshot = fields<CrewSnapshot>({
  version: maybe(number) as Shape<1>,
  state: or(oneOf('CONFIRMED', 'SYNC_REQUIRED'), 'SYNC_REQUIRED'),
  locked: or(flag, false),
  aircraftLocalId: or(number, 0),
  aircraftInstanceId: or(word, null),
  captainHiredId: or(number, null),
  captainInstanceId: or(word, null),
  copilotHiredId: or(number, null),
  copilotInstanceId: or(word, null),
});

const leaseAcceptance = fields<LeaseAcceptance>({
  offer_id: text,
  aircraft_instance_id: text,
  request_id: text,
  accepted_at: text,
  ...spentCoupons(() => or(text, null)),
});

const dispatcherSnapshot = fields<DispatcherSnapshot>({
  instance_id: text,
  name: or(text, ''),
  name_kr: or(text, ''),
  name_jp: or(text, null),
  member: fields<DispatcherSnapshot['member']>({
    grade: anyWord('C'),
    level: or(number, 1),
    tier: or(number, 0),
    skills: or(listOf(text), []),
    skill_values: or(recordOf(number), {}),
    skill_grades: maybe(record) as Shape<undefined>,
  }),
});

const someNumber = maybe(number);
const someText = maybe(text);
const someFlag = maybe(flag);
const numberOrNull = maybe(nullOr(number));

const flagOrNull = maybe(nullOr(flag));
const amount = or(number, 0);
const partOf = <Part extends object>(shapes: { readonly [Name in keyof Part]-?: Shape<Part[Name] | undefined> }) =>
  maybe(fields<Partial<Part>>(shapes as never));

export const storedMission: Shape<ActiveMission> = fields<ActiveMission>({
  id,
  departure: or(text, ''),
  arrival: or(text, ''),
  title: or(text, ''),
  description: or(text, ''),
  missionType: anyWord('PAX'),
  aircraftCategory: anyWord('Single'),
  reward: or(number, 0),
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
  assignedAircraft: maybe(nullOr(fields({ id: number, aircraft_id: text }))),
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
  dispatcherSnapshot: maybe(nullOr(dispatcherSnapshot)),

  competitiveContractId: someText,
  competitiveClaimRequestId: someText,
  competitiveCreatedAt: someText,
  competitiveClaimedAt: someText,
  competitiveClaimedAircraftInstanceId: someText,
  competitiveDepartureDeadlineAt: someText,
  competitiveClaimVisibleUntil: someText,
  competitiveStartedAt: maybe(nullOr(text)),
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
  competitiveGenerationVarsJson: maybe(nullOr(text)),

  expectedNetProfit: numberOrNull,
  fuelCouponDisc: someNumber,
  xpBoostMult: someNumber,
  selectedAircraftId: someNumber,
  captainHiredId: numberOrNull,
  copilotHiredId: numberOrNull,
  crewSnapshot: maybe(crewSnapshot),
  leaseAcceptance: maybe(leaseAcceptance),
  leg: maybe(oneOf(2)),
  landingGradeLeg1: someWord,
  expectedWeather: maybe(nullOr(fields({ departure: nullOr(anyWord('VFR')), arrival: nullOr(anyWord('VFR')) }))),
});

const position = fields<Position>({ lat: number, lon: number });
const positionOrNull = maybe(nullOr(position));

const settlement = fields<ServerSettlement>({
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
  is_critical: or(flag, false),
  fuel_cost: amount,
  landing_fee: amount,
  lighting_fee: amount,
  net_earned: amount,
  reputation_delta: amount,
  xp_gained: amount,
  xp_base: someNumber,
  xp_booster_bonus: someNumber,
  xp_skill_bonus: someNumber,
  xp_skill_source: maybe(nullOr(fields({ employee_type_id: text, bonus_pct: number, name: someText, name_kr: someText }))),
  player_xp_bonus: someNumber,
  discovery_xp: someNumber,
  discovery_airport_icao: maybe(nullOr(text)),
  special_granted: someNumber,
  smuggling_busted: someFlag,
  drops: maybe(listOf(text)),
  txn_id: someText,
  landing_grade: maybe(nullOr(anyWord('Good'))),
  dep_weather: maybe(nullOr(anyWord('VFR'))),
  maintenance: maybe(fields({ progress_ratio: someNumber })),
});

const landingDetection = fields<Partial<LandingDetection>>({
  prevOnGround: flagOrNull,
  flightStartAt: numberOrNull,
  touchdownFpm: someNumber,
  touchdownFpmPositive: someFlag,
  touchdownGForce: numberOrNull,
  touchdownValid: someFlag,
  touchdownAircraft: maybe(fields({ aircraft_id: text, category: anyWord('Single Piston') })),
  seenAircraft: maybe(fields({ title: text, atcModel: text })),
  crashDetected: someFlag,
  crashForgiven: someFlag,
  crashDetectedAt: someNumber,
  crashArmedAt: someNumber,
});

const rewardTiming = fields<Partial<RewardTiming>>({
  depGreenAt: numberOrNull,
  completeBtnActivatedAt: numberOrNull,
  lastConnAt: numberOrNull,
  xpTiming: maybe(fields({ started: flag, elapsedSec: number, settledSec: nullOr(number) })),
});

/** Reads the progress of a mission from the save. In old saves, whole parts or single fields can be missing. */
export const storedProgress: Shape<StoredMissionProgress> = fields<StoredMissionProgress>({
  climbState: partOf<MissionProgressParts['climbState']>({ belowSince: numberOrNull, latched: someFlag }),
  landingBgm: partOf<MissionProgressParts['landingBgm']>({
    prevOnGround: flagOrNull,
    touchdownAt: numberOrNull,
    played: someFlag,
    musicPlayed: someFlag,
  }),
  landingDetection: maybe(landingDetection),
  missionGForce: partOf<MissionProgressParts['missionGForce']>({
    maxObserved: someNumber,
    maxFpmObserved: someNumber,
    elapsedStarted: someFlag,
    elapsedSeconds: someNumber,
    maxObservedElapsedSeconds: numberOrNull,
    maxFpmElapsedSeconds: numberOrNull,
    landingFpmElapsedSeconds: numberOrNull,
  }),
  rewardTiming: maybe(rewardTiming),
  weatherSnapshots: maybe(fields({ departure: (): null => null, arrival: (): null => null })),
  settlementPrep: partOf<MissionProgressParts['settlementPrep']>({
    requested: someFlag,
    ready: someFlag,
    settlement: maybe(nullOr(settlement)),
    blockedCode: maybe(nullOr(text)),
    isPayRefused: someFlag,
    isPaid: someFlag,
    confirmedAt: someNumber,
  }),
  flightValidation: partOf<MissionProgressParts['flightValidation']>({
    totalFlownNm: someNumber,
    takeoffPosition: positionOrNull,
    lastNormalPosition: positionOrNull,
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
  report: maybe(nullOr(fields({ at: number, grade: anyWord('Good'), landing: landingDetection, timing: rewardTiming }))),
});

export const storedCheckRide: Shape<CheckRideStatus> = fields<CheckRideStatus>({
  status: oneOf('ACTIVE'),
  mission: fields<CheckRideStatus['mission']>({
    offerToken: word,
    ratingIndex: amount,
    ratingName: anyWord('Single'),
    fee: amount,
    departureIcao: or(text, ''),
    arrivalIcao: or(text, ''),
    allowedCategories: or(listOf(anyWord('Single Piston')), []),
    offerId: or(text, ''),
    offerExpiresAt: or(text, ''),
  }),
});

/** Lets the page use the save's market for used aircraft, and tells it which aircraft are due at their destination. */
import type { UsedAircraftRow } from '../rules/records/aircraft.ts';
import { anyObject } from '../rules/valueShapes.ts';
import {
  declareAnswerType,
  declareArguments,
  declarePayloadType,
  noArguments,
  pushChannel,
  requestChannel,
} from './channelDeclarations.ts';

/**
 * An aircraft that is due at its destination. The main process tells the page of it repeatedly, until the save shows the arrival.
 */
export interface DeliveryCompletion {
  /** The aircraft's id in the table `owned_aircraft`. */
  readonly id: number;
  readonly destIcao: string;
  readonly etaIso: string | null;
}

export const marketAPI = {
  initUsed: requestChannel('market:init-used', noArguments, declareAnswerType<{ ok: true; generated: number }>()),
  /** Returns the used aircraft for sale in this region and in neighbouring regions. The offers that expire first come first. */
  getUsedGlobal: requestChannel(
    'market:get-used-global',
    declareArguments<[payload: { readonly regionCode: string }]>(anyObject),
    declareAnswerType<readonly UsedAircraftRow[]>(),
  ),
  buyUsed: requestChannel(
    'market:buy-used',
    declareArguments<[payload: { readonly market_id: number }]>(anyObject),
    declareAnswerType<{ ok: true; listing: UsedAircraftRow } | { ok: false; error: 'EXPIRED' }>(),
  ),
  onDeliveryCompleted: pushChannel('delivery:completed', declarePayloadType<[completions: readonly DeliveryCompletion[]]>()),
  onTransitCompleted: pushChannel('transit:completed', declarePayloadType<[completions: readonly DeliveryCompletion[]]>()),
} as const;

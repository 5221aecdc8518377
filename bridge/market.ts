/** Lets the page use the save's market for used aircraft, and tells it which aircraft are due at their destination. */
import type { UsedAircraftRow } from '../rules/records/aircraft.ts';
import { record } from './checks.ts';
import { answersWith, carriesPayload, noArguments, push, request, takesArguments } from './table.ts';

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
  initUsed: request('market:init-used', noArguments, answersWith<{ ok: true; generated: number }>()),
  /** Returns the used aircraft for sale in this region and in neighbouring regions. The offers that expire first come first. */
  getUsedGlobal: request(
    'market:get-used-global',
    takesArguments<[payload: { readonly regionCode: string }]>(record),
    answersWith<readonly UsedAircraftRow[]>(),
  ),
  buyUsed: request(
    'market:buy-used',
    takesArguments<[payload: { readonly market_id: number }]>(record),
    answersWith<{ ok: true; listing: UsedAircraftRow } | { ok: false; error: 'EXPIRED' }>(),
  ),
  onDeliveryCompleted: push('delivery:completed', carriesPayload<[completions: readonly DeliveryCompletion[]]>()),
  onTransitCompleted: push('transit:completed', carriesPayload<[completions: readonly DeliveryCompletion[]]>()),
} as const;

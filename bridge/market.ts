/** The local used-aircraft market; notices of delivered and arrived aircraft. */
import type { UsedAircraftRow } from '../rules/records/aircraft.ts';
import { record } from './checks.ts';
import { answers, carries, none, push, request, takes } from './table.ts';

/** An aircraft that is due. It is announced again until the save shows it arrived. */
export interface DeliveryCompletion {
  /** `owned_aircraft.id` */
  readonly id: number;
  readonly destIcao: string;
  readonly etaIso: string | null;
}

export const marketAPI = {
  initUsed: request('market:init-used', none, answers<{ ok: true; generated: number }>()),
  /** What the region and its neighbours offer; the first to lapse comes first. */
  getUsedGlobal: request(
    'market:get-used-global',
    takes<[payload: { readonly regionCode: string }]>(record),
    answers<readonly UsedAircraftRow[]>(),
  ),
  buyUsed: request(
    'market:buy-used',
    takes<[payload: { readonly market_id: number }]>(record),
    answers<{ ok: true; listing: UsedAircraftRow } | { ok: false; error: 'EXPIRED' }>(),
  ),
  onDeliveryCompleted: push('delivery:completed', carries<[completions: readonly DeliveryCompletion[]]>()),
  onTransitCompleted: push('transit:completed', carries<[completions: readonly DeliveryCompletion[]]>()),
} as const;

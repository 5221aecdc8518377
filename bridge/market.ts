/** The local used-aircraft market; notices of delivered and arrived aircraft. */
import { record } from './checks.ts';
import { answers, carries, none, push, request, takes } from './table.ts';

type Row = Record<string, unknown>;

export const marketAPI = {
  initUsed: request('market:init-used', none, answers<{ ok: true; generated: number }>()),
  getUsedGlobal: request('market:get-used-global', takes<[payload: { regionCode: string }]>(record), answers<Row[]>()),
  buyUsed: request(
    'market:buy-used',
    takes<[payload: { market_id: string }]>(record),
    answers<{ ok: true; listing: Row } | { ok: false; error: 'EXPIRED' }>(),
  ),
  onDeliveryCompleted: push('delivery:completed', carries<[completions: Row[]]>()),
  onTransitCompleted: push('transit:completed', carries<[completions: Row[]]>()),
} as const;

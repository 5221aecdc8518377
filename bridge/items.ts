/** The item catalogue and the local item inventory. */
import { number, record, text } from './checks.ts';
import { answers, none, request, takes } from './table.ts';

type Row = Record<string, unknown>;

export const itemsAPI = {
  getAll: request('items:get-all', none, answers<Row[]>()),
  getByType: request('items:get-by-type', takes<[type: string]>(text), answers<Row[]>()),
  getByRegion: request('items:get-by-region', takes<[regionCode: string]>(text), answers<Row[]>()),
} as const;

export const inventoryAPI = {
  getAll: request('inventory:get-all', none, answers<Row[]>()),
  addItem: request('inventory:add-item', takes<[payload: Row]>(record), answers<true>()),
  useItem: request('inventory:use-item', takes<[item_id: string]>(text), answers<boolean>()),
  sellItem: request('inventory:sell-item', takes<[item_id: string, qty: number]>(text, number), answers<number | null>()),
} as const;

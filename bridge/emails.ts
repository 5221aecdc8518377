/** The in-game mailbox. */
import { anything, number, record } from './checks.ts';
import { answers, carries, none, push, request, takes } from './table.ts';

type Row = Record<string, unknown>;

export const emailsAPI = {
  getAll: request('emails:get-all', none, answers<Row[]>()),
  add: request('emails:add', takes<[payload: Row]>(record), answers<unknown>()),
  ensureCheckRide: request('emails:ensure-check-ride', takes<[notices: unknown]>(anything), answers<number>()),
  markRead: request('emails:mark-read', takes<[id: number]>(number), answers<unknown>()),
  delete: request('emails:delete', takes<[id: number]>(number), answers<unknown>()),
  getUnreadCount: request('emails:get-unread-count', none, answers<number>()),
  /** After any mail was added, whoever added it. */
  onAdded: push('emails:added', carries<[]>()),
} as const;

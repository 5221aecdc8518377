/** The save as a whole: its summary and reset, and its copy in the cloud. */
import { answers, carries, none, push, request } from './table.ts';

export const saveAPI = {
  getSummary: request('save:get-summary', none, answers<unknown>()),
  resetLocal: request('save:reset-local', none, answers<{ ok: true }>()),
} as const;

export type CloudTransfer = { success: true; revision: number } | { success: false };

export const cloudSaveAPI = {
  triggerUpload: request('cloudSave:trigger-upload', none, answers<CloudTransfer>()),
  checkStatus: request(
    'cloudSave:check-status',
    none,
    answers<{ exists: boolean; revision: number; updated_at: string | null } | null>(),
  ),
  restore: request('cloudSave:restore', none, answers<CloudTransfer>()),
  /** At quit, before the signed-in player's save is uploaded. */
  onQuitUploadStart: push('cloudSave:quit-upload-start', carries<[]>()),
} as const;

/** The save as a whole: its summary and reset, and its copy in the cloud. */
import type { UserStatusRow } from '../rules/records/player.ts';
import { declareAnswerType, declarePayloadType, noArguments, pushChannel, requestChannel } from './channelDeclarations.ts';

export type SaveSummary =
  /** An unreadable save counts as empty, but might contain a game. So it is never replaced unless the player agrees. */
  | { readonly isEmpty: true; readonly isUnreadable?: true }
  | (Pick<
      UserStatusRow,
      'company_name' | 'company_tag' | 'player_name' | 'level' | 'balance' | 'current_airport_icao' | 'created_at'
    > & {
      readonly isEmpty: false;
      readonly aircraft_count: number;
      /** The country of the airport where the player is. */
      readonly iso_country: string | null;
    });

export const saveAPI = {
  getSummary: requestChannel('save:get-summary', noArguments, declareAnswerType<SaveSummary>()),
  resetLocal: requestChannel('save:reset-local', noArguments, declareAnswerType<{ ok: true }>()),
} as const;

export type CloudSaveTransferResult =
  { readonly success: true; readonly revision: number } | { readonly success: false; readonly isDiskFull?: true };

export interface CloudSaveStatus {
  readonly exists: boolean;
  /** 0 when there is no copy in the cloud. */
  readonly revision: number;
  readonly updated_at: string | null;
}

export const cloudSaveAPI = {
  triggerUpload: requestChannel('cloudSave:trigger-upload', noArguments, declareAnswerType<CloudSaveTransferResult>()),
  /** Null when nobody is signed in, or the server doesn't answer. */
  checkStatus: requestChannel('cloudSave:check-status', noArguments, declareAnswerType<CloudSaveStatus | null>()),
  restore: requestChannel('cloudSave:restore', noArguments, declareAnswerType<CloudSaveTransferResult>()),
  /** Called when the program begins its last upload before it quits. */
  onQuitUploadStart: pushChannel('cloudSave:quit-upload-start', declarePayloadType<[]>()),
} as const;

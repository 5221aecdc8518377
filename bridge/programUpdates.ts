/** Lets the page look for a new version of the game, download and install it. */
import type { Language } from '../rules/records/columnTypes.ts';
import { declareAnswerType, declarePayloadType, noArguments, pushChannel, requestChannel } from './channelDeclarations.ts';

export interface UpdateState {
  readonly phase:
    | 'idle'
    | 'checking'
    | 'not-available'
    | 'available'
    | 'downloading'
    | 'downloaded'
    | 'installing'
    | 'unsupported'
    | 'error';
  readonly currentVersion: string;
  readonly latestVersion: string | null;
  readonly minimumSupportedVersion: string | null;
  /** Whether this version is too old to enter the game. */
  readonly belowMinimum: boolean;
  readonly mandatory: boolean;
  readonly releaseNotes: string | null;
  readonly releaseNotesByLanguage: Readonly<Partial<Record<Language, string>>> | null;
  readonly progress: UpdateProgress | null;
  /** Null except in phase "unsupported". */
  readonly unsupportedReason: 'dev' | 'not-authenticated' | 'service-unavailable' | null;
  /** Null except in phase "error". */
  readonly error: { readonly code: 'check-failed' | 'download-failed' | 'install-failed'; readonly message: string } | null;
}

export interface UpdateProgress {
  /** A whole number. */
  readonly percent: number;
  readonly transferred: number;
  /** 0 when unknown. */
  readonly total: number;
  readonly bytesPerSecond: number;
}

const state = declareAnswerType<UpdateState>();

export const updateAPI = {
  getState: requestChannel('update:get-state', noArguments, state),
  check: requestChannel('update:check', noArguments, state),
  download: requestChannel('update:download', noArguments, state),
  install: requestChannel('update:install', noArguments, state),
  onState: pushChannel('update:state', declarePayloadType<[state: UpdateState]>()),
} as const;

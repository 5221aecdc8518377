/** Lets the player save, copy or post a picture of a job candidate. */
import { anything } from '../rules/valueShapes.ts';
import { declareAnswerType, declareArguments, requestChannel, type UncheckedArgument } from './channelDeclarations.ts';

export type SocialNetwork = 'x' | 'threads' | 'facebook';

export const recruitmentShareAPI = {
  /** `png` is a data URL. */
  saveImage: requestChannel(
    'recruitment-share:save-image',
    declareArguments<[png: UncheckedArgument<string>, filename: UncheckedArgument<string>]>(anything, anything),
    declareAnswerType<{ ok: true } | { ok: false; canceled?: true }>(),
  ),
  copyImage: requestChannel(
    'recruitment-share:copy-image',
    declareArguments<[png: UncheckedArgument<string>]>(anything),
    declareAnswerType<{ ok: boolean }>(),
  ),
  copyText: requestChannel(
    'recruitment-share:copy-text',
    declareArguments<[text: UncheckedArgument<string>]>(anything),
    declareAnswerType<{ ok: boolean }>(),
  ),
  openSocial: requestChannel(
    'recruitment-share:open-social',
    declareArguments<[target: UncheckedArgument<SocialNetwork>, text: UncheckedArgument<string>]>(anything, anything),
    declareAnswerType<{ ok: boolean }>(),
  ),
} as const;

/** Lets the player save, copy or post a picture of a job candidate. */
import { anything } from './checks.ts';
import { answersWith, request, takesArguments, type UncheckedArgument } from './table.ts';

export type SocialNetwork = 'x' | 'threads' | 'facebook';

export const recruitmentShareAPI = {
  /** `png` is a data URL. */
  saveImage: request(
    'recruitment-share:save-image',
    takesArguments<[png: UncheckedArgument<string>, filename: UncheckedArgument<string>]>(anything, anything),
    answersWith<{ ok: true } | { ok: false; canceled?: true }>(),
  ),
  copyImage: request(
    'recruitment-share:copy-image',
    takesArguments<[png: UncheckedArgument<string>]>(anything),
    answersWith<{ ok: boolean }>(),
  ),
  copyText: request(
    'recruitment-share:copy-text',
    takesArguments<[text: UncheckedArgument<string>]>(anything),
    answersWith<{ ok: boolean }>(),
  ),
  openSocial: request(
    'recruitment-share:open-social',
    takesArguments<[target: UncheckedArgument<SocialNetwork>, text: UncheckedArgument<string>]>(anything, anything),
    answersWith<{ ok: boolean }>(),
  ),
} as const;

/** Lets the player save, copy or post a picture of a job candidate. */
import { anything } from './checks.ts';
import { answersWith, request, takesArguments, type Unchecked } from './table.ts';

export type SocialNetwork = 'x' | 'threads' | 'facebook';

export const recruitmentShareAPI = {
  /** `png` is a data URL. */
  saveImage: request(
    'recruitment-share:save-image',
    takesArguments<[png: Unchecked<string>, filename: Unchecked<string>]>(anything, anything),
    answersWith<{ ok: true } | { ok: false; canceled?: true }>(),
  ),
  copyImage: request(
    'recruitment-share:copy-image',
    takesArguments<[png: Unchecked<string>]>(anything),
    answersWith<{ ok: boolean }>(),
  ),
  copyText: request(
    'recruitment-share:copy-text',
    takesArguments<[text: Unchecked<string>]>(anything),
    answersWith<{ ok: boolean }>(),
  ),
  openSocial: request(
    'recruitment-share:open-social',
    takesArguments<[target: Unchecked<SocialNetwork>, text: Unchecked<string>]>(anything, anything),
    answersWith<{ ok: boolean }>(),
  ),
} as const;

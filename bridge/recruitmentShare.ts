/** Lets the player save, copy or post a picture of an employee from a recruitment draw. */
import { anything } from './checks.ts';
import { answers, request, takes, type Unjudged } from './table.ts';

export type SocialTarget = 'x' | 'threads' | 'facebook';

export const recruitmentShareAPI = {
  /** `png` is a data URL. */
  saveImage: request(
    'recruitment-share:save-image',
    takes<[png: Unjudged<string>, filename: Unjudged<string>]>(anything, anything),
    answers<{ ok: true } | { ok: false; canceled?: true }>(),
  ),
  copyImage: request('recruitment-share:copy-image', takes<[png: Unjudged<string>]>(anything), answers<{ ok: boolean }>()),
  copyText: request('recruitment-share:copy-text', takes<[text: Unjudged<string>]>(anything), answers<{ ok: boolean }>()),
  openSocial: request(
    'recruitment-share:open-social',
    takes<[target: Unjudged<SocialTarget>, text: Unjudged<string>]>(anything, anything),
    answers<{ ok: boolean }>(),
  ),
} as const;

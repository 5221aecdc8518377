/** The recruitment share card: save it, copy it, post it. */
import { oneOf, text } from './checks.ts';
import { answers, request, takes } from './table.ts';

export type SocialTarget = 'x' | 'threads' | 'facebook';

export const recruitmentShareAPI = {
  saveImage: request(
    'recruitment-share:save-image',
    takes<[png: string, filename: string]>(text, text),
    answers<{ ok: true } | { ok: false; canceled?: true }>(),
  ),
  copyImage: request('recruitment-share:copy-image', takes<[png: string]>(text), answers<{ ok: boolean }>()),
  copyText: request('recruitment-share:copy-text', takes<[text: string]>(text), answers<{ ok: boolean }>()),
  openSocial: request(
    'recruitment-share:open-social',
    takes<[target: SocialTarget, text: string]>(oneOf('x', 'threads', 'facebook'), text),
    answers<{ ok: boolean }>(),
  ),
} as const;

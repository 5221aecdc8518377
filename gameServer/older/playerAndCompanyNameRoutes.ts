/** Names players and companies for the first time, which costs nothing. */

import { isNicknameTaken, isSimulatedPlayerName, playerOrCompanyName } from '../company/nameChanges.ts';
import type { ServerStateAndServices } from '../endpointDefinition.ts';
import { readRequest } from '../readRequest.ts';
import { createJsonResponse, readJson } from '../transport/httpRequestAndResponse.ts';
import type { RouteWithoutSignIn, SignedInRoute } from './unversionedRoutes.ts';

const tagSigns = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';

/** Returns a company tag: four characters that no other company has. */
const createTag = ({ accounts, rng }: ServerStateAndServices): string => {
  const taken = new Set(accounts.all().map(({ companyTag }) => companyTag));
  for (;;) {
    const tag = Array.from({ length: 4 }, () => tagSigns[Math.floor(rng() * tagSigns.length)]).join('');
    if (!taken.has(tag)) return tag;
  }
};

export const nicknameRoutesWithoutSignIn = {
  /**
   * This call doesn't say who asks, and players also ask for the name that they already have. So only the names of simulated
   * players count as taken.
   */
  'POST /check-nickname': (context, incoming) => {
    const { nickname } = readRequest({ nickname: playerOrCompanyName }, readJson(incoming));
    return createJsonResponse({ available: !isSimulatedPlayerName(context, nickname) });
  },
} satisfies Readonly<Record<string, RouteWithoutSignIn>>;

export const nameRoutesForSignedInPlayers = {
  'POST /set-nickname': (context, incoming) => {
    const { account, game } = context;
    const { nickname } = readRequest({ nickname: playerOrCompanyName }, readJson(incoming));
    if (isNicknameTaken(context, nickname)) return createJsonResponse({ success: false, reason: 'duplicate' });
    if (game && account.nickname && account.nickname !== nickname)
      return createJsonResponse({ success: false, reason: 'paid_change_required' });
    account.nickname = nickname;
    return createJsonResponse({ success: true });
  },

  'POST /set-company-name': (context, incoming) => {
    const { account, game } = context;
    const { company_name } = readRequest({ company_name: playerOrCompanyName }, readJson(incoming));
    account.companyTag ??= createTag(context);
    const isPaid = game !== null && account.companyName !== null && account.companyName !== company_name;
    if (!isPaid) account.companyName = company_name;
    return createJsonResponse({
      success: !isPaid,
      ...(isPaid && { reason: 'paid_change_required' }),
      company_tag: account.companyTag,
    });
  },
} satisfies Readonly<Record<string, SignedInRoute>>;

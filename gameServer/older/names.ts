/** Names players and companies for the first time, which costs nothing. */
import { fields, name } from '../checks.ts';
import { isNicknameTaken, isSimulatedPlayerName } from '../company/nameChanges.ts';
import type { WorldTurn } from '../endpoint.ts';
import { json, readJson } from '../transport/message.ts';
import type { PublicRoute, SignedInRoute } from './routes.ts';

const tagSigns = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';

/** Returns a company tag: four characters that no other company has. */
const createTag = ({ accounts, rng }: WorldTurn): string => {
  const taken = new Set(accounts.all().map(({ companyTag }) => companyTag));
  for (;;) {
    const tag = Array.from({ length: 4 }, () => tagSigns[Math.floor(rng() * tagSigns.length)]).join('');
    if (!taken.has(tag)) return tag;
  }
};

export const publicNameRoutes = {
  /**
   * This call doesn't say who asks, and players also ask for the name that they already have. So only the names of simulated
   * players count as taken.
   */
  'POST /check-nickname': (turn, incoming) => {
    const { nickname } = fields({ nickname: name })(readJson(incoming));
    return json({ available: !isSimulatedPlayerName(turn, nickname) });
  },
} satisfies Readonly<Record<string, PublicRoute>>;

export const nameRoutes = {
  'POST /set-nickname': (turn, incoming) => {
    const { account, game } = turn;
    const { nickname } = fields({ nickname: name })(readJson(incoming));
    if (isNicknameTaken(turn, nickname)) return json({ success: false, reason: 'duplicate' });
    if (game && account.nickname && account.nickname !== nickname)
      return json({ success: false, reason: 'paid_change_required' });
    account.nickname = nickname;
    return json({ success: true });
  },

  'POST /set-company-name': (turn, incoming) => {
    const { account, game } = turn;
    const { company_name } = fields({ company_name: name })(readJson(incoming));
    account.companyTag ??= createTag(turn);
    const isPaid = game !== null && account.companyName !== null && account.companyName !== company_name;
    if (!isPaid) account.companyName = company_name;
    return json({ success: !isPaid, ...(isPaid && { reason: 'paid_change_required' }), company_tag: account.companyTag });
  },
} satisfies Readonly<Record<string, SignedInRoute>>;

/** Sends mails to all players. Some mails contain miles, which each player can claim once. */
import { randomUUID } from 'node:crypto';
import type { ServerMail } from '../rules/records/server/accountCalls.ts';
import type { AccountTurn, RequestTurn, WorldTurn } from './endpoint.ts';
import { found } from './refusals.ts';

export const mailsForPlayer = ({ world, account }: AccountTurn): ServerMail[] =>
  world.mails.map((mail) => ({ ...mail, claimed_at: account.claimedMails[mail.campaign_id] ?? null }));

/** Gives the player the miles of a mail. A mail that was claimed before is returned unchanged. */
export const claimMail = (turn: RequestTurn, campaignId: string): ServerMail => {
  const mail = found(mailsForPlayer(turn).find(({ campaign_id }) => campaign_id === campaignId));
  if (mail.claimed_at) return mail;
  turn.account.claimedMails[campaignId] = turn.time;
  turn.game.economy.special_currency += mail.special_amount;
  return { ...mail, claimed_at: turn.time };
};

export const sendMailToAll = (turn: WorldTurn, letter: Omit<ServerMail, 'campaign_id' | 'created_at' | 'claimed_at'>): void => {
  const mail = { ...letter, campaign_id: randomUUID(), created_at: turn.time, claimed_at: null };
  turn.world.mails.push(mail);
  turn.announce('reward_mails_updated', { mails: [mail] });
};

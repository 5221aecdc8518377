/** Sends mails to all players. Some mails contain miles, which each player can claim once. */
import { randomUUID } from 'node:crypto';
import type { ServerMail } from '../rules/records/server/accountCalls.ts';
import type { AccountEndpointContext, EndpointContext, ServerStateAndServices } from './endpointDefinition.ts';
import { refuseIfMissing } from './refusals.ts';

export const mailsForPlayer = ({ world, account }: AccountEndpointContext): ServerMail[] =>
  world.mails.map((mail) => ({ ...mail, claimed_at: account.claimedMails[mail.campaign_id] ?? null }));

/** Gives the player the miles of a mail. A mail that was claimed before is returned unchanged. */
export const claimMail = (context: EndpointContext, campaignId: string): ServerMail => {
  const mail = refuseIfMissing(mailsForPlayer(context).find(({ campaign_id }) => campaign_id === campaignId));
  if (mail.claimed_at) return mail;
  context.account.claimedMails[campaignId] = context.time;
  context.game.economy.special_currency += mail.special_amount;
  return { ...mail, claimed_at: context.time };
};

export const sendMailToAll = (
  context: ServerStateAndServices,
  letter: Omit<ServerMail, 'campaign_id' | 'created_at' | 'claimed_at'>,
): void => {
  const mail = { ...letter, campaign_id: randomUUID(), created_at: context.time, claimed_at: null };
  context.world.mails.push(mail);
  context.announce('reward_mails_updated', { mails: [mail] });
};

/** Checks whether a player's name is taken, and renames players and companies for a fee. */
import { countCharacters, MAX_NAME_LENGTH, MIN_NAME_LENGTH, NAME_CHANGE_COST } from '../../rules/playerAndCompanyNameChange.ts';
import type { ServerAccount } from '../../rules/records/server/accountCalls.ts';
import type { ServerReplyData, ServerRequest } from '../../rules/records/server/calls.ts';
import { sanitiseName } from '../../rules/sanitiseName.ts';
import { fits, nonEmptyText, type Shape, unfitValueMarker } from '../../rules/valueShapes.ts';
import type { AccountEndpointContext, EndpointContext, ServerStateAndServices } from '../endpointDefinition.ts';
import { conflict, invalidRequest, Refusal } from '../refusals.ts';
import type { Account } from '../store/accounts.ts';

/** Accepts the name of a player or a company, and removes invisible characters from it. */
export const playerOrCompanyName: Shape<string> = (value) =>
  fits(nonEmptyText, value) ? nonEmptyText(sanitiseName(value)) : unfitValueMarker;

export const toAccountForClient = ({ nickname, companyName, companyTag }: Account): ServerAccount => ({
  nickname,
  company_name: companyName,
  company_tag: companyTag,
});

const isSame = (one: string | null, other: string): boolean => one?.toLowerCase() === other.toLowerCase();

export const isSimulatedPlayerName = ({ world }: ServerStateAndServices, nickname: string): boolean =>
  world.players.some(({ captain_name }) => isSame(captain_name, nickname));

export const isNicknameTaken = (context: AccountEndpointContext, nickname: string): boolean =>
  isSimulatedPlayerName(context, nickname) ||
  context.accounts.all().some((other) => other.userId !== context.account.userId && isSame(other.nickname, nickname));

export const renamePlayerOrCompany = (
  context: EndpointContext,
  { target, name }: ServerRequest<'POST /v1/account/rename'>,
): ServerReplyData<'POST /v1/account/rename'> => {
  const { account, game } = context;
  const cost = NAME_CHANGE_COST[target];
  const length = countCharacters(name.trim());
  if (length < MIN_NAME_LENGTH[target] || length > MAX_NAME_LENGTH) throw invalidRequest('name');
  if (target === 'nickname' && isNicknameTaken(context, name)) throw conflict('NAME_TAKEN');
  // `new Refusal` writes this code into the field `code`, which the dialog reads. `conflict` would write it into `message`.
  if (game.economy.balance < cost) throw new Refusal(409, 'NAME_CHANGE_INSUFFICIENT_BALANCE');

  const txn_id = context.pay(cost, 'NAME_CHANGE');
  if (target === 'nickname') account.nickname = name;
  else account.companyName = name;
  return { account: toAccountForClient(account), economy: game.economy, change: { target, name, cost, txn_id } };
};

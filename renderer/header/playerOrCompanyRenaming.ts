/** Checks a new name for the player or the company, and shows it once the server has changed it for a fee. */
import { countCharacters, MAX_NAME_LENGTH, MIN_NAME_LENGTH, NAME_CHANGE_COST } from '../../rules/playerAndCompanyNameChange.ts';
import type { RequestJournalEntry } from '../../rules/records/server/callResult.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import { nameChangeWishFormat } from '../../rules/wishesStoredAsStrings.ts';
import { usePlayerStore } from '../state/playerStore.ts';

const NAME_CHANGE_ENDPOINT = '/v1/account/rename';

type NameChange = NonNullable<ReturnType<typeof nameChangeWishFormat.read>>;

export type NameChangeReply = ServerReplyData<'POST /v1/account/rename'>;

/** Returns the name change that was sent and not answered yet, or null. */
export const pendingNameChange = (requests: readonly RequestJournalEntry[]): NameChange | null => {
  const request = requests.find(({ endpoint }) => endpoint === NAME_CHANGE_ENDPOINT);
  if (!request) return null;
  const change = nameChangeWishFormat.read(request.fingerprint);
  if (!change) throw new Error('INVALID_PENDING_NAME_CHANGE');
  return change;
};

export const canChangeName = ({ target, name }: NameChange, current: string, balance: number): boolean => {
  const trimmed = name.trim();
  return (
    countCharacters(trimmed) >= MIN_NAME_LENGTH[target] &&
    countCharacters(name) <= MAX_NAME_LENGTH &&
    trimmed !== current &&
    balance >= NAME_CHANGE_COST[target]
  );
};

/** Shows the names and the balance from the server, unless the page has newer ones. */
export const showNewName = ({ account, economy }: NameChangeReply): void => {
  const { economyVersion, applyServerEconomy } = usePlayerStore.getState();
  if ((economy.version ?? 0) < (economyVersion ?? -1)) return;
  applyServerEconomy(economy);
  const { nickname, company_name, company_tag } = account;
  usePlayerStore.setState({
    ...(nickname !== null && { playerName: nickname }),
    ...(company_name !== null && { companyName: company_name }),
    ...(company_tag !== null && { companyTag: company_tag }),
  });
};

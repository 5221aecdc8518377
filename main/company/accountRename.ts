/** Buys a new name for the player or the company. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import { countCharacters, MAX_NAME_LENGTH, MIN_NAME_LENGTH } from '../../rules/playerAndCompanyNameChange.ts';
import type { PendingRequest, V1Failure } from '../../rules/records/server/callResult.ts';
import { nameChangeWishFormat } from '../../rules/wishesStoredAsStrings.ts';
import { fieldsOf, textOrEmpty } from '../readUntypedValues.ts';
import { readSaveReadiness } from '../save/isCompanyInSave.ts';
import { V1_MUTATIONS } from '../serverLink/serverCalls.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import { impossibleNowFailure, localFailure } from '../serverLink/v1RequestHeadersAndResponse.ts';
import type { SharedServices } from '../services/sharedServices.ts';

interface AccountRenameServices extends Pick<SharedServices, 'save'> {
  readonly v1Caller: Pick<V1Caller, 'mutate'>;
  /** Returns the account's open requests. */
  readonly accountRequests: () => readonly PendingRequest[];
}

const invalid: V1Failure = { ok: false, status: 400, code: 'INVALID_REQUEST', retryable: false };
const changePending = impossibleNowFailure('NAME_CHANGE_PENDING');

export const createAccountRename =
  ({ save, v1Caller, accountRequests }: AccountRenameServices): PageCallHandlers['v1:account-rename'] =>
  async (input) => {
    if (readSaveReadiness(save.getGameStateDb) !== 'READY') return localFailure('GAME_NOT_INITIALIZED', true);
    const { target } = input;
    const given = textOrEmpty(fieldsOf(input).name);
    const name = given.trim();
    const isName = Object.hasOwn(MIN_NAME_LENGTH, target) && name !== '' && countCharacters(given) <= MAX_NAME_LENGTH;
    if (!isName) return invalid;

    const fingerprint = nameChangeWishFormat.write({ target, name });
    const preflight = (): V1Failure | undefined => {
      const pending = accountRequests().find(({ endpoint }) => endpoint === V1_MUTATIONS.accountRename);
      if (pending) return pending.fingerprint === fingerprint ? undefined : changePending;
      return countCharacters(name) < MIN_NAME_LENGTH[target] ? invalid : undefined;
    };
    return v1Caller.mutate('accountRename', { target, name }, fingerprint, { preflight });
  };

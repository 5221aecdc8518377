/** Checks the names of the player and the company, then registers them with the account. */
import type { ServerReply } from '../../../bridge/nameAndLeaderboardRequests.ts';
import { playSfx } from '../../sound/soundEffects.ts';
import type { TextKey } from '../../texts/texts.ts';
import { useSignInStatus } from '../signIn/useSignInStatus.ts';
import { resumePendingNewGame } from './enterGame.ts';
import { setTitleScreenState, useTitleScreenStore } from './useTitleScreenStore.ts';

export const maxNameLength = 25;

/** Returns the first error in these names. Spaces around the names must already be removed. */
export const findNameError = (company: string, player: string): TextKey | null => {
  if (!company) return 'ss_err_airline_empty';
  if (company.length > maxNameLength) return 'ss_err_airline_long';
  if (!player) return 'ss_err_pilot_empty';
  return player.length > maxNameLength ? 'ss_err_pilot_long' : null;
};

export const askToConfirmNames = (): void => {
  const { companyName, playerName } = useTitleScreenStore.getState();
  const [company, player] = [companyName.trim(), playerName.trim()];
  const error = findNameError(company, player);
  setTitleScreenState(error ? { error } : { error, dialog: { kind: 'names', company, player } });
};

const readAnswer = ({ data }: ServerReply): Readonly<Record<string, unknown>> => Object(data);

/**
 * The player names that this page has already sent, each with its account. They aren't checked again, because the server might
 * have stored them by now, and would report them as taken.
 */
const sent = new Set<string>();

/**
 * Registers the names, and returns what went wrong. "FOUNDED" means that the company exists already, and that new names would
 * cost money.
 */
const register = async (googleSub: string, company: string, player: string): Promise<TextKey | 'FOUNDED' | null> => {
  const own = JSON.stringify([googleSub, player]);
  if (!sent.has(own)) {
    const check = await window.authAPI.checkNickname(player);
    // Without an answer from the server, it isn't known whether the name is taken.
    if (check.status !== 200) return 'ss_err_network';
    if (readAnswer(check).available !== true) return 'ss_err_pilot_duplicate';
  }
  sent.add(own);
  // The names are sent each time, because the server keeps those that were sent last.
  const captain = readAnswer(await window.authAPI.setNickname(googleSub, player));
  const airline = captain.success === true ? readAnswer(await window.authAPI.setCompanyName(googleSub, company)) : captain;
  if (airline.success === true) return null;
  if (airline.reason === 'paid_change_required') return 'FOUNDED';
  return airline.reason === 'duplicate' ? 'ss_err_pilot_duplicate' : 'ss_err_network';
};

/** Registers the names that the player has confirmed, and goes on to the choice of the first hub. */
export const handleNameConfirm = async (): Promise<void> => {
  const { dialog, isBusy } = useTitleScreenStore.getState();
  const { identity } = useSignInStatus.getState();
  if (dialog?.kind !== 'names' || isBusy) return;
  setTitleScreenState({ isBusy: true, error: null });
  let error: Awaited<ReturnType<typeof register>> = null;
  try {
    if (identity) error = await register(identity.google_sub, dialog.company, dialog.player);
  } catch (cause) {
    console.error('[handleNameConfirm] worker call failed', cause);
    error = 'ss_err_network';
  }
  // If the dialog for confirming the names was closed meanwhile, the result no longer matters.
  if (useTitleScreenStore.getState().dialog !== dialog) return;
  if (error === 'FOUNDED') {
    setTitleScreenState({ isBusy: false });
    // If an earlier attempt has founded the company, but the server's answer got lost, the company keeps the names from that
    // attempt.
    if (await resumePendingNewGame()) return;
    error = 'ss_err_network';
  }
  if (!error) playSfx('/sounds/ui/intomap.mp3');
  setTitleScreenState(error ? { isBusy: false, error } : { isBusy: false, error, dialog: null, phase: 'hub' });
};

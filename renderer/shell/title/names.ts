/** The names of captain and company: checked here, then registered with the account. */
import type { ServerReply } from '../../../bridge/serverRoutes.ts';
import { playSfx } from '../../sound/soundEffects.ts';
import type { TextKey } from '../../texts/texts.ts';
import { useAccountGate } from '../signIn/useAccountGate.ts';
import { resumePendingNewGame } from './enterGame.ts';
import { showTitle, useTitle } from './useTitle.ts';

export const longestName = 25;

/** The first thing that is wrong with trimmed names. */
export const findNameError = (company: string, player: string): TextKey | null => {
  if (!company) return 'ss_err_airline_empty';
  if (company.length > longestName) return 'ss_err_airline_long';
  if (!player) return 'ss_err_pilot_empty';
  return player.length > longestName ? 'ss_err_pilot_long' : null;
};

export const reviewNames = (): void => {
  const { companyName, playerName } = useTitle.getState();
  const [company, player] = [companyName.trim(), playerName.trim()];
  const error = findNameError(company, player);
  showTitle(error ? { error } : { error, dialog: { kind: 'names', company, player } });
};

const readAnswer = ({ data }: ServerReply): Readonly<Record<string, unknown>> => Object(data);

/** Account and captain name of this run: the server may have them, and would call the name taken. */
const sent = new Set<string>();

/** "FOUNDED": the company is there, and its names cost money by now. */
const register = async (googleSub: string, company: string, player: string): Promise<TextKey | 'FOUNDED' | null> => {
  const own = JSON.stringify([googleSub, player]);
  if (!sent.has(own)) {
    const check = await window.authAPI.checkNickname(player);
    // Without a connection nobody can say that a name is taken.
    if (check.status !== 200) return 'ss_err_network';
    if (readAnswer(check).available !== true) return 'ss_err_pilot_duplicate';
  }
  sent.add(own);
  // Each time: of several names, the one that was sent last counts.
  const captain = readAnswer(await window.authAPI.setNickname(googleSub, player));
  const airline = captain.success === true ? readAnswer(await window.authAPI.setCompanyName(googleSub, company)) : captain;
  if (airline.success === true) return null;
  if (airline.reason === 'paid_change_required') return 'FOUNDED';
  return airline.reason === 'duplicate' ? 'ss_err_pilot_duplicate' : 'ss_err_network';
};

/** Registers the reviewed names and goes on to the first hub. */
export const handleNameConfirm = async (): Promise<void> => {
  const { dialog, isBusy } = useTitle.getState();
  const { identity } = useAccountGate.getState();
  if (dialog?.kind !== 'names' || isBusy) return;
  showTitle({ isBusy: true, error: null });
  let error: Awaited<ReturnType<typeof register>> = null;
  try {
    if (identity) error = await register(identity.google_sub, dialog.company, dialog.player);
  } catch (cause) {
    console.error('[handleNameConfirm] worker call failed', cause);
    error = 'ss_err_network';
  }
  // The title may be gone meanwhile, or another review open.
  if (useTitle.getState().dialog !== dialog) return;
  if (error === 'FOUNDED') {
    showTitle({ isBusy: false });
    // Its answer was lost. The company keeps the names that it was founded with.
    if (await resumePendingNewGame()) return;
    error = 'ss_err_network';
  }
  if (!error) playSfx('/sounds/ui/intomap.mp3');
  showTitle(error ? { isBusy: false, error } : { isBusy: false, error, dialog: null, phase: 'hub' });
};

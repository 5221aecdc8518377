/**
 * When the settings are opened, sends the company's name and the player's name and career to the server, if the server lacks
 * them.
 */
import { useEffect, useState } from 'react';
import { readTotalAssets, recordCurrentNetWorthSnapshot } from '../../company/netWorthSnapshots.ts';
import { type ProfileSyncResult, syncProfile } from '../../company/playerProfileUpload.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { hasSavedCompany } from '../../state/readAndWriteSave.ts';
import type { TextKey } from '../../texts/texts.ts';
import { type Identity, useSignInStatus } from '../signIn/useSignInStatus.ts';
import { isFoundingCompany } from '../title/enterGame.ts';

const errors = { pilot_duplicate: 'ss_err_pilot_duplicate', network: 'ss_err_network' } as const;

const publish = async ({ google_sub }: Identity): Promise<ProfileSyncResult> => {
  void recordCurrentNetWorthSnapshot();
  const totalAssets = await readTotalAssets();
  const { playerName, companyName, careerStats, setCompanyTag } = usePlayerStore.getState();
  const profile = {
    googleSub: google_sub,
    playerName,
    companyName,
    totalAssets,
    totalDistanceNm: careerStats.totalDistanceNm,
    totalFlightTime: careerStats.totalFlightTime,
    totalFlights: careerStats.totalFlights,
  };
  return syncProfile(window.authAPI, window.leaderboardAPI, profile, { saveCompanyTag: setCompanyTag });
};

/**
 * Whether there is a company, but the server doesn't know its name and the player's name yet. While a company is being founded,
 * only the server knows the names that the player has chosen, and those in the save must not replace them.
 */
export const isProfileUnsent = async (): Promise<boolean> => {
  const status = await window.authAPI.getStatus().catch(() => null);
  return status?.loggedIn === true && !status.profileSynced && (await hasSavedCompany()) && !(await isFoundingCompany());
};

export const usePlayerProfileUpload = (identity: Identity | null) => {
  // Until this is true, the save and the stores might still belong to another account.
  const isReady = useSignInStatus(({ state }) => state === 'ready');
  const [isSynced, setIsSynced] = useState(true);
  const [isBusy, setIsBusy] = useState(false);
  const [error, setError] = useState<TextKey | null>(null);

  const run = async (account: Identity): Promise<void> => {
    setIsBusy(true);
    setError(null);
    const result = await publish(account).catch(
      (): ProfileSyncResult => ({ ok: false, profileSynced: false, reason: 'network' }),
    );
    setError(result.ok ? null : errors[result.reason]);
    setIsSynced(result.ok);
    setIsBusy(false);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: this runs once for each account, and not whenever `run` changes
  useEffect(() => {
    if (!identity || !isReady) return;
    const check = async () => {
      if (await isProfileUnsent()) await run(identity);
    };
    void check();
  }, [identity, isReady]);
  return { isSynced, isBusy, error, retry: () => identity && void run(identity) };
};

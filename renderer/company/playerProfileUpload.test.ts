import { expect, test, vi } from 'vitest';
import { syncProfile } from './playerProfileUpload.ts';

const reply =
  (data: object, status = 200) =>
  async () => ({ status, data });
const profile = {
  googleSub: 'pilot',
  playerName: 'Mina',
  companyName: 'Larkspur',
  totalAssets: 5,
  totalDistanceNm: 4,
  totalFlightTime: 3,
  totalFlights: 2,
};

test.each([
  ['a taken name is refused', { checkNickname: reply({ available: false }) }, 'pilot_duplicate'],
  ['no answer about the name counts as a network failure', { checkNickname: reply({}, 500) }, 'network'],
  [
    'a name that costs money to change is no obstacle',
    { setNickname: reply({ success: false, reason: 'paid_change_required' }) },
    undefined,
  ],
  [
    'a name that is taken meanwhile is refused',
    { setNickname: reply({ success: false, reason: 'duplicate' }) },
    'pilot_duplicate',
  ],
  ['a refused company name counts as a network failure', { setCompanyName: reply({ success: false }) }, 'network'],
  ['a broken connection counts as a network failure', { setCompanyName: () => Promise.reject(new Error('gone')) }, 'network'],
])('publishing the player’s profile succeeds, or returns the reason for the failure (%s)', async (_case, differences, reason) => {
  const markProfileSynced = vi.fn(async () => ({ success: true }));
  const submit = vi.fn(reply({ success: true }));
  const saveCompanyTag = vi.fn();
  const auth = {
    checkNickname: reply({ available: true }),
    setNickname: reply({ success: true }),
    setCompanyName: reply({ success: true, company_tag: 'A1' }),
    markProfileSynced,
    ...differences,
  };
  const result = await syncProfile(auth, { submit }, profile, { saveCompanyTag });
  expect(result).toEqual(reason ? { ok: false, profileSynced: false, reason } : { ok: true, profileSynced: true });
  expect(markProfileSynced).toHaveBeenCalledTimes(reason ? 0 : 1);
  expect(saveCompanyTag.mock.calls).toEqual(reason ? [] : [['A1']]);
});

import { expect, test } from 'vitest';
import { readMaintenanceCompleteNotices } from './aircraftMaintenanceNotices.ts';
import { hydrateGameProgressStorage } from './gameProgressStorage.ts';

test('a maintenance report from an earlier version of the game can be shown even if some of its fields are missing', () => {
  const reports = JSON.stringify([{ sessionId: 's', aircraftName: 'Kestrel', drops: [{ itemId: 'I1' }] }, 'nothing']);
  hydrateGameProgressStorage({ wl_maintenance_complete_notices: reports }, 'epoch');
  expect(readMaintenanceCompleteNotices()).toEqual([
    expect.objectContaining({
      sessionId: 's',
      aircraftName: 'Kestrel',
      aircraftImage: '',
      baseCost: 0,
      mechanicEffects: [],
      mechanics: [],
      drops: [{ itemId: 'I1', name: '', grade: null, source: null }],
    }),
  ]);
});

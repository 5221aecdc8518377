import { beforeEach, expect, test } from 'vitest';
import { partly } from '../state/testPage.ts';
import * as popups from './mapPopups.ts';

const at = partly<Parameters<typeof popups.showAirport>[1]>({ x: 1, y: 1 });

/** Everything that could lie over the map at one time. */
beforeEach(() => {
  popups.useMapPopups.setState({
    airport: { icao: 'RKSI', at },
    isConfirming: true,
    isWithAircraft: true,
    crewFlight: { id: 1, at },
    transit: { id: 2, at },
    liveUser: 3,
    ownAircraft: null,
  });
});

const open = () => {
  const { isConfirming, isWithAircraft, ...shown } = popups.useMapPopups.getState();
  const names = Object.entries(shown).flatMap(([name, popup]) => (popup === null ? [] : [name]));
  return [...names, ...(isConfirming ? ['question'] : [])].join(' ');
};

test.each<[string, () => void, string]>([
  ['a click on the map', popups.clearMap, 'transit liveUser'],
  ['an airport', () => popups.showAirport('RJTT', at), 'airport crewFlight transit liveUser'],
  ['a crew’s flight', () => popups.showCrewFlight(9, at), 'airport crewFlight question'],
  ['a ferry', () => popups.showTransit(9, at), 'airport transit liveUser question'],
  ['another player', () => popups.showLiveUser(9), 'airport transit liveUser question'],
  ['the player’s own aircraft', () => popups.showOwnAircraft('flown'), 'transit ownAircraft'],
  ['the way back', popups.closeMapPopups, ''],
])('%s leaves open what goes with it', (_what, act, expected) => {
  act();
  expect(open()).toBe(expected);
});

test('the way back leaves the map only when nothing lies over it', () => {
  expect([popups.closeMapPopups(), popups.closeMapPopups()]).toEqual([true, false]);
});

test('every airport is first offered without the aircraft', () => {
  popups.showAirport('RJTT', at);
  expect(popups.useMapPopups.getState().isWithAircraft).toBe(false);
});

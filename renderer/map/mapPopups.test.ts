import { beforeEach, expect, test } from 'vitest';
import { castPartialObject } from '../state/testStoresFilledFromSave.ts';
import * as popups from './mapPopups.ts';

const at = castPartialObject<Parameters<typeof popups.showAirport>[1]>({ x: 1, y: 1 });

/** Opens all popups that can be open at the same time. */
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
  ['a click on the map', popups.handleMapClick, 'transit liveUser'],
  ['opening an airport', () => popups.showAirport('RJTT', at), 'airport crewFlight transit liveUser'],
  ['opening a crew’s flight', () => popups.showCrewFlight(9, at), 'airport crewFlight question'],
  ['opening a ferry', () => popups.showFlightWithoutMission(9, at), 'airport transit liveUser question'],
  ['opening another player’s flight', () => popups.showLiveUser(9), 'airport transit liveUser question'],
  ['opening the player’s own aircraft', () => popups.showOwnAircraft('flown'), 'transit ownAircraft'],
  ['going back', popups.closeMapPopups, ''],
])(
  'each action on the map closes the popups that are no longer needed (after %s, these are open: "$2")',
  (_what, act, expected) => {
    act();
    expect(open()).toBe(expected);
  },
);

test('the back button closes the open popups first, and leaves the map only when none is open', () => {
  expect([popups.closeMapPopups(), popups.closeMapPopups()]).toEqual([true, false]);
});

test('an airport’s popup offers a journey without the aircraft, until the player chooses to take the aircraft along', () => {
  popups.showAirport('RJTT', at);
  expect(popups.useMapPopups.getState().isWithAircraft).toBe(false);
});

/*
 * Feeds telemetry samples to the publisher under a manual clock and checks the frames that it
 * hands to a fake `send`. `createPublisher` builds both around one mutable `link` object, so a
 * test can make sending fail halfway through. `share` makes the connection and the mission active,
 * which has to happen before `fly` can get a position out. Samples at the same clock time count as
 * one interval, so tests advance the clock by 15 s between positions.
 */
import { expect, test, vi } from 'vitest';
import type { FlightData } from '../../../rules/records/simulatorMessages.ts';
import { createManualClock } from '../../testClock.ts';
import { createLivePositionPublisher } from './livePositionPublisher.ts';
import type { LiveClientFrame } from './serverEventConnection.ts';

const telemetry = { latitude: 37, longitude: 126, altitude: 900, heading: -10, groundSpeed: 90, title: 'Kestrel' };
const route = { dep_icao: 'RKSI', arr_icao: 'RKSS' };

const createPublisher = () => {
  const clock = createManualClock();
  const sent: LiveClientFrame[] = [];
  const link = { isOpen: true };
  // The spaces check the trimming: the frames are expected to carry 'Kestrel'.
  const resolveAircraftName = vi.fn((): string | null => ' Kestrel ');
  const publisher = createLivePositionPublisher({
    clock,
    resolveAircraftName,
    send: (frame) => {
      if (link.isOpen) sent.push(frame);
      return link.isOpen;
    },
  });
  const fly = (changes: Partial<FlightData> = {}) => publisher.handleTelemetry({ ...telemetry, ...changes } as FlightData);
  const share = () => {
    publisher.setConnectionActive(true);
    // These details don't parse, so they count as null, while the valid route is still kept.
    publisher.setMissionActive(true, route, { source: 'nonsense' });
  };
  return { ...publisher, fly, share, clock, sent, link, resolveAircraftName };
};

test("the player's position is sent every 15 s, with the aircraft and the route only if they have changed", async () => {
  const { fly, share, clock, sent, setMissionActive } = createPublisher();
  expect(fly()).toBe(false);
  share();
  // The clock hasn't moved between the two calls, so the second falls inside the 15 s interval.
  expect([fly(), fly()]).toEqual([true, false]);
  const place = { kind: 'player_live_position', latitude: 37, longitude: 126, altitude: 900, heading: 350, ground_speed: 90 };
  await clock.advance(15_000);
  // Heading 725 goes out as 5. The livery isn't part of the aircraft's identity, so no name is
  // sent with it.
  fly({ heading: 725, liveryName: 'other' });
  await clock.advance(15_000);
  // A new title forces a new name lookup, but the route stays out because it hasn't changed.
  fly({ title: 'Other' });
  expect(sent).toEqual([
    { ...place, aircraft_name: 'Kestrel', route, details: null },
    { ...place, heading: 5 },
    { ...place, aircraft_name: 'Kestrel' },
  ]);
  setMissionActive(false, null, null);
  expect(sent.at(-1)).toEqual({ kind: 'player_live_end' });
});

test('after a failed attempt or a new connection, the next position is sent with the aircraft and the route again', async () => {
  const { fly, share, clock, sent, link, setConnectionActive } = createPublisher();
  share();
  link.isOpen = false;
  expect(fly()).toBe(false);
  link.isOpen = true;
  // The failed attempt has used up its interval too, so the clock must move on first.
  await clock.advance(15_000);
  fly();
  setConnectionActive(false);
  setConnectionActive(true);
  // No clock step is needed here, because a change of connection clears the interval.
  fly();
  expect(sent.map((frame) => 'route' in frame)).toEqual([true, true]);
});

test.each([{ groundSpeed: -1 }, { latitude: 91 }, { heading: Number.NaN }])(
  'a position with the invalid telemetry %o is not sent to the server',
  (changes) => {
    const { fly, share } = createPublisher();
    share();
    // An invalid sample doesn't use up the interval, so the valid one right after it is sent.
    expect([fly(changes), fly()]).toEqual([false, true]);
  },
);

test('the position of an aircraft without a name is not sent to the server', async () => {
  const { fly, share, clock, sent, resolveAircraftName, telemetryUnavailable } = createPublisher();
  share();
  resolveAircraftName.mockReturnValueOnce(null);
  expect(fly()).toBe(false);
  await clock.advance(15_000);
  resolveAircraftName.mockImplementationOnce(() => {
    throw new Error('no');
  });
  expect(fly()).toBe(false);
  telemetryUnavailable();
  // There is no 'player_live_end' either, because no position had gone out before.
  expect(sent).toEqual([]);
});

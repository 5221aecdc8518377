/** Shows everybody who watches the live map which players are flying, and where. */
import type { ReferenceQueries } from '../../reference/referenceQueries.ts';
import type {
  LiveFlightDetails,
  LivePosition,
  LiveProfile,
  LiveServerFrame,
  LiveUser,
} from '../../rules/records/messagesAboutOtherPlayers.ts';
import { missionTypes } from '../../rules/records/mission.ts';
import {
  absentIfNull,
  nonEmptyText,
  nullIfAbsent,
  numberWithin,
  oneOf,
  partlyCheckedObject,
  shapeWithOnlyFields,
  trueOrFalse,
} from '../../rules/valueShapes.ts';
import type { ServerClock } from '../clockAndRandomNumbers.ts';
import type { AccountEndpointContext } from '../endpointDefinition.ts';
import { readRequest } from '../readRequest.ts';
import type { SimulatedPlayer } from '../sharedWorldState.ts';
import type { Account } from '../store/accounts.ts';
import type { PlayerConnection } from '../transport/eventSocket.ts';
import { findFlightPosition, type InventedFlight, inventFlight } from './inventedFlight.ts';

/** The time between two moves of the simulated players. Real players send their positions just as often. */
const MOVE_MS = 15_000;
const LONGEST_PAUSE_MS = 20 * 60_000;

interface LiveMapServices {
  readonly clock: ServerClock;
  readonly rng: () => number;
  readonly reference: ReferenceQueries;
  readonly simulatedPlayers: () => readonly SimulatedPlayer[];
  /** Returns the public details of a player's company. */
  readonly describe: (account: Account) => Pick<LiveProfile, 'company_name' | 'captain_name' | 'reputation' | 'hub_icao'>;
}

export const describeCompany = ({ account, game }: AccountEndpointContext): ReturnType<LiveMapServices['describe']> => ({
  company_name: account.companyName,
  captain_name: account.nickname,
  reputation: game?.economy.reputation ?? null,
  hub_icao: game?.company.hub?.icao ?? null,
});

type Place = Pick<LivePosition, 'latitude' | 'longitude' | 'heading'>;
type Described = Omit<LiveProfile, 'user_id' | 'updated_at' | 'profile_revision'>;

const anyFrame = { kind: oneOf('live_users_subscription', 'player_live_position', 'player_live_end') };
const subscriptionFrame = { enabled: trueOrFalse };
const positionFrame = {
  latitude: numberWithin(-90, 90),
  longitude: numberWithin(-180, 180),
  heading: numberWithin(0, 360),
  aircraft_name: absentIfNull(nonEmptyText),
};
/** Clients send these fields only when they have changed. A missing field means "as before", and null means "none". */
const flightMetadata = {
  route: nullIfAbsent(shapeWithOnlyFields({ dep_icao: nonEmptyText, arr_icao: nonEmptyText })),
  details: nullIfAbsent(
    partlyCheckedObject<LiveFlightDetails>({ source: oneOf('general', 'global'), mission_type: oneOf(...missionTypes) }),
  ),
};

export const createLiveMap = ({ clock, rng, reference, simulatedPlayers, describe }: LiveMapServices) => {
  const watchers = new Set<PlayerConnection>();
  /** The connection over which each player sends positions, by the player's id. */
  const publishers = new Map<number, PlayerConnection>();
  const positions = new Map<number, LivePosition>();
  const profiles = new Map<number, LiveProfile>();
  /** The current flight of each simulated player. Between two flights, `pauses` holds when and where the next one begins. */
  const flights = new Map<number, InventedFlight>();
  const pauses = new Map<number, { readonly until: number; readonly icao: string }>();
  /** Rises with each change, so that clients can tell which of two messages is newer. */
  let revision = 0;

  const now = (): number => Math.floor(clock.now());
  const send = (frame: LiveServerFrame): void => {
    for (const watcher of watchers) watcher.send(frame);
  };
  const sendChanges = (changedProfiles: readonly LiveProfile[], changedPositions: readonly LivePosition[]): void => {
    for (const watcher of watchers) {
      const self_user_id = watcher.account.userId;
      const changes = { profiles: changedProfiles, positions: changedPositions };
      watcher.send({ kind: 'live_users_delta', self_user_id, cursor: revision, ...changes } satisfies LiveServerFrame);
    }
  };

  const place = (user_id: number, where: Place, aircraft_name: string | null): LivePosition => {
    revision += 1;
    const position = { user_id, ...where, heading: where.heading % 360, aircraft_name, updated_at: now(), revision };
    positions.set(user_id, position);
    return position;
  };
  const introduce = (user_id: number, described: Described): LiveProfile => {
    revision += 1;
    const profile = { user_id, ...described, updated_at: now(), profile_revision: revision };
    profiles.set(user_id, profile);
    return profile;
  };
  const remove = (user_id: number): void => {
    if (!positions.delete(user_id)) return;
    profiles.delete(user_id);
    revision += 1;
    send({ kind: 'live_user_removed', user_id, updated_at: now(), revision });
  };

  const snapshot = ({ account }: PlayerConnection): LiveServerFrame => ({
    kind: 'live_users_snapshot',
    self_user_id: account.userId,
    cursor: revision,
    users: [...positions.values()].flatMap((position): LiveUser[] => {
      const profile = profiles.get(position.user_id);
      return profile ? [{ ...profile, ...position }] : [];
    }),
  });

  const receivePosition = (peer: PlayerConnection, frame: unknown): void => {
    const { account } = peer;
    const { aircraft_name, ...where } = readRequest(positionFrame, frame);
    publishers.set(account.userId, peer);
    const known = profiles.get(account.userId);
    const name = aircraft_name ?? known?.aircraft_name ?? null;
    const hasMetadata = Object.hasOwn(Object(frame), 'route');
    const metadata = hasMetadata
      ? readRequest(flightMetadata, frame)
      : { route: known?.route ?? null, details: known?.details ?? null };
    const isNews = !known || hasMetadata || name !== known.aircraft_name;
    const news = isNews ? [introduce(account.userId, { ...describe(account), ...metadata, aircraft_name: name })] : [];
    sendChanges(news, [place(account.userId, where, name)]);
  };

  /**
   * Begins the next flight of a simulated player, or returns null during a pause. Each player's first flight begins somewhere on
   * its way, so that the players don't all take off at once.
   */
  const takeOff = (player: SimulatedPlayer): InventedFlight | null => {
    const pause = pauses.get(player.user_id);
    if (pause && pause.until > now()) return null;
    const flight = inventFlight(reference, player, pause?.icao ?? player.hub_icao, now(), rng);
    if (!flight) return null;
    const flown = pause ? 0 : rng() * 0.9 * (flight.arrivesAt - flight.departedAt);
    return { ...flight, departedAt: flight.departedAt - flown, arrivesAt: flight.arrivesAt - flown };
  };

  const land = ({ user_id }: SimulatedPlayer, { route }: InventedFlight): void => {
    flights.delete(user_id);
    pauses.set(user_id, { until: now() + rng() * LONGEST_PAUSE_MS, icao: route.arr_icao });
    remove(user_id);
  };

  let movedAt = 0;

  /** Moves the simulated players to where they are now. */
  const move = (): void => {
    movedAt = now();
    const news: LiveProfile[] = [];
    const moved: LivePosition[] = [];
    for (const player of simulatedPlayers()) {
      const { user_id, company_name, captain_name, reputation, hub_icao } = player;
      const flying = flights.get(user_id);
      if (flying && flying.arrivesAt <= now()) {
        land(player, flying);
        continue;
      }
      const flight = flying ?? takeOff(player);
      if (!flight) continue;
      const { aircraftName, route, details } = flight;
      if (!flying) {
        flights.set(user_id, flight);
        const company = { company_name, captain_name, reputation, hub_icao };
        news.push(introduce(user_id, { ...company, route, details, aircraft_name: aircraftName }));
      }
      moved.push(place(user_id, findFlightPosition(flight, now()), aircraftName));
    }
    if (moved.length > 0) sendChanges(news, moved);
  };

  return {
    move,

    /** To be called regularly. Moves the simulated players once `MOVE_MS` have passed, or when the clock was set back. */
    passTime: (): void => {
      if (Math.abs(now() - movedAt) >= MOVE_MS) move();
    },

    receive: (peer: PlayerConnection, frame: unknown): void => {
      const { kind } = readRequest(anyFrame, frame);
      if (kind === 'player_live_position') receivePosition(peer, frame);
      else if (kind === 'player_live_end') remove(peer.account.userId);
      else if (readRequest(subscriptionFrame, frame).enabled) {
        watchers.add(peer);
        peer.send(snapshot(peer));
      } else watchers.delete(peer);
    },

    leave: (peer: PlayerConnection): void => {
      watchers.delete(peer);
      // The server might notice the end of an old connection only after the player has opened a new one. In this case, the player
      // stays on the map.
      if (publishers.get(peer.account.userId) === peer) remove(peer.account.userId);
    },
  };
};

export type LiveMap = ReturnType<typeof createLiveMap>;

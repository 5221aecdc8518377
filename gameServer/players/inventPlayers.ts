/** Invents players who fill the map, the ranking and the hubs. */
import type { SharedWorldState, SimulatedPlayer } from '../sharedWorldState.ts';

/** The first id of a simulated player, which is higher than any account's id. */
const FIRST_ID = 1_000_001;

const captains = [
  'Amelie Roth',
  'Jonas Berg',
  'Mina Sato',
  'Dohyun Kwon',
  'Sofia Lindqvist',
  'Marco Bellini',
  'Priya Nair',
  'Tomás Rivera',
  'Hana Lim',
  'Eliot Grant',
  'Yuki Mori',
  'Noor Haddad',
  'Lucas Moreau',
  'Ingrid Dahl',
  'Seojun Baek',
  'Clara Weiss',
  'Kofi Mensah',
  'Elena Petrova',
  'Ryo Tanabe',
  'Grace Okafor',
  'Mateo Fuentes',
  'Aoife Byrne',
  'Jiwoo Han',
  'Oskar Nowak',
  'Leila Farouk',
  'Ben Carter',
  'Sakura Endo',
  'Viktor Hansen',
  'Chloe Martin',
  'Arjun Mehta',
  'Nari Seo',
  'Isla Fraser',
  'Paulo Costa',
  'Maya Cohen',
  'Taeyang Oh',
  'Nina Kovač',
  'Sam Whitaker',
  'Akari Ueda',
  'Erik Solberg',
  'Zoe Laurent',
] as const;

const companies = [
  'Silver Heron Air',
  'Northlight Cargo',
  'Blue Lantern Air',
  'Hanbit Wings',
  'Fjordline Air',
  'Azzurra Charter',
  'Monsoon Express',
  'Condor Valley',
  'Morning Calm Air',
  'Redwood Aviation',
  'Kumo Air Service',
  'Cedar Star',
  'Mistral Jet',
  'Polar Thread',
  'Dasan Air Lines',
  'Alpenglow Air',
  'Savanna Link',
  'Volga Sky',
  'Seto Air Taxi',
  'Harmattan Air',
  'Pampas Wings',
  'Green Isle Air',
  'Byeol Air',
  'Amber Coast',
  'Oasis Charter',
  'Tern Island Air',
  'Plum Blossom Air',
  'Midnight Sun Air',
  'Papillon Air',
  'Lotus Feather',
  'Hallasan Air',
  'Highland Kestrel',
  'Atlantic Swift',
  'Jaffa Orange Air',
  'Dokkaebi Cargo',
  'Adria Breeze',
  'Juniper Air',
  'Tsubame Air',
  'Viking Mail',
  'Étoile Filante',
] as const;

const hubs = [
  'RKSI',
  'RKSS',
  'RKPC',
  'RKPK',
  'RJTT',
  'RJAA',
  'RJBB',
  'RJCC',
  'ROAH',
  'RCTP',
  'VHHH',
  'WSSS',
  'VTBS',
  'YSSY',
  'NZAA',
  'EGLL',
  'EHAM',
  'EDDF',
  'EDDM',
  'LFPG',
  'LEMD',
  'LIRF',
  'LSZH',
  'ESSA',
  'EKCH',
  'LPPT',
  'LGAV',
  'OMDB',
  'VIDP',
  'KJFK',
  'KATL',
  'KORD',
  'KDEN',
  'KLAX',
  'KSEA',
  'KMIA',
  'CYVR',
  'CYYZ',
  'MMMX',
  'SBGR',
  'SCEL',
  'FACT',
  'HKJK',
] as const;

/** Adds simulated players. Their hub is `near`. If `near` is missing, each player gets a random hub. */
export const inventPlayers = (
  { players }: SharedWorldState,
  count: number,
  rng: () => number,
  near?: string,
): SimulatedPlayer[] => {
  const pick = <Value>(values: readonly Value[]): Value => values[Math.floor(rng() * values.length)] as Value;
  /** Picks a value that nobody has yet, as long as there is one. */
  const pickNew = (values: readonly string[], taken: readonly string[]): string =>
    pick(values.filter((value) => !taken.includes(value))) ?? `${pick(values)} ${players.length}`;
  const added: SimulatedPlayer[] = [];
  for (let left = count; left > 0; left -= 1) {
    const level = 1 + Math.floor(49 * rng() ** 1.7);
    const missions = Math.round(level ** 1.6 * (2 + 3 * rng()));
    const hours = missions * (0.8 + rng());
    const player: SimulatedPlayer = {
      user_id: Math.max(FIRST_ID - 1, ...players.map(({ user_id }) => user_id)) + 1,
      captain_name: pickNew(
        captains,
        players.map(({ captain_name }) => captain_name),
      ),
      company_name: pickNew(
        companies,
        players.map(({ company_name }) => company_name),
      ),
      level,
      reputation: Math.round(Math.min(100, 20 + level * (0.8 + 0.8 * rng()))),
      hub_icao: near ?? pick(hubs),
      records: {
        total_missions_completed: missions,
        // Minutes.
        total_flight_time: Math.round(hours * 60),
        total_distance: Math.round(hours * (90 + 7 * level)),
        total_assets: Math.round(120_000 * level ** 2 * (0.5 + rng())),
      },
    };
    players.push(player);
    added.push(player);
  }
  return added;
};

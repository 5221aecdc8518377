/** For tests: a player who does random things, over a connection that breaks now and then. */
import { randomUUID } from 'node:crypto';
import { journeyNm } from '../rules/airports/travel.ts';
import { buildSpentCoupons, type MissionCoupon, missionCoupons } from '../rules/records/missionCoupons.ts';
import type { CompanyStateOnServer } from '../rules/records/server/accountCalls.ts';
import type { ServerCallName, ServerReplyData, ServerRequest } from '../rules/records/server/calls.ts';
import { cockpitSeats, employeeRoles } from '../rules/records/staff.ts';
import type { EndpointContext } from './endpointDefinition.ts';
import { addItems } from './inventory.ts';
import { refuseIfMissing } from './refusals.ts';
import { findRewardFactors } from './rewardMultiplierEvents.ts';
import type { GameServer } from './startGameServer.ts';
import { acceptOffer, exampleCrewFlight, incheonToGimpoProposal, landFlight } from './testFlightRequests.ts';
import { createTestPlayer, type TestPlayer } from './testPlayer.ts';
import {
  previewCrewFare,
  previewFlightPay,
  previewMaintenance,
  previewPlayerTravelCost,
  previewSalaries,
} from './testPreviews.ts';

const airports = ['RKSI', 'RKSS', 'RKPC', 'RKPU', 'RK13'];
const types = ['SP001', 'SP002', 'SP005', 'SP003'];
const missionTypes = ['PAX', 'VIP', 'Cargo'] as const;

/** Something that the player can do. Returns the money that the receipts show: a negative amount when the company has paid. */
type Wish = (state: CompanyStateOnServer) => Promise<number>;

/**
 * Founds a company for `player`, who can then do random things. By default, the requests go straight to the server over HTTP. A
 * test can pass a player whose requests go through the real client's code.
 */
export const createRandomlyActingPlayer = async (
  gameServer: GameServer,
  rng: () => number,
  player: TestPlayer = createTestPlayer(gameServer, randomUUID()),
) => {
  await player.foundCompany();

  const oneOf = <Value>(values: readonly Value[]): Value => {
    if (values.length === 0) throw new Error('NOTHING_TO_CHOOSE');
    return values[Math.floor(rng() * values.length)] as Value;
  };
  const amount = () => 1 + Math.floor(rng() * 30_000);

  /** Sends a request, and once more when the answer gets lost. Returns null when it is refused. */
  const ask = async <Name extends ServerCallName>(
    name: Name,
    request: ServerRequest<Name>,
  ): Promise<ServerReplyData<Name> | null> => {
    const requestId = randomUUID();
    if (rng() < 0.2) gameServer.switches.drop({ path: name.split(' ')[1] ?? '', google_sub: player.googleSub });
    const first = await player.ask(name, request, requestId).catch(() => null);
    const { data } = first ?? (await player.ask(name, request, requestId));
    // Repeats some requests although the answer has arrived, as clients sometimes do.
    if (data && rng() < 0.1) await player.call(name, request, requestId);
    return data;
  };

  /** Reads or changes the player's game directly, without a request. */
  const look = <Seen>(read: (context: EndpointContext) => Seen): Seen => gameServer.change(player.googleSub, read);
  const broken: string[] = [];
  const keep = (promise: string, isKept: boolean, happened: object): void => {
    if (!isKept) broken.push(`${promise}: ${JSON.stringify(happened)}`);
  };

  const distanceBetween = (from: string, to: string): number =>
    look(({ reference: { airports: known } }) =>
      journeyNm(refuseIfMissing(known.getByIcao(from)), refuseIfMissing(known.getByIcao(to))),
    );

  const giveCoupon = (coupon: MissionCoupon): string =>
    look((context) => {
      const fitting = context.reference.items.getAll().filter(({ effect_type }) => effect_type === missionCoupons[coupon].effect);
      const { item_id } = oneOf(fitting);
      addItems(context, [item_id]);
      return item_id;
    });

  const travel = async (to_icao: string, aircraft_instance_id: string | null) => {
    const promised = look((context) => previewPlayerTravelCost(context, to_icao, aircraft_instance_id));
    const travelled = await ask('POST /v1/operations/travel', { from_icao: null, to_icao, aircraft_instance_id });
    keep('the price of a journey', (travelled?.travel.cost ?? null) === promised, { promised, travelled });
    return -(travelled?.travel.cost ?? 0);
  };
  const newAircraft = () => ({ aircraft_type_id: oneOf(types), pickup_icao: oneOf(airports), registration: 'HL1000' });

  const wishes: Readonly<Record<string, Wish>> = {
    borrow: async () => (await ask('POST /v1/economy/loan/borrow', { amount: amount() }))?.loan.amount ?? 0,
    repay: async () => -((await ask('POST /v1/economy/loan/repay', { amount: amount() }))?.loan.amount ?? 0),
    rename: async () => {
      const renamed = await ask('POST /v1/account/rename', { target: 'nickname', name: randomUUID().slice(0, 8) });
      return -(renamed?.change.cost ?? 0);
    },
    moveHub: async () => {
      const { amount: price = 0, is_refund } = (await ask('POST /v1/hubs/designate', { icao: oneOf(airports) }))?.transfer ?? {};
      return is_refund ? price : -price;
    },
    upgradeOffice: async () => -((await ask('POST /v1/office/upgrade', {}))?.upgrade.cost ?? 0),
    settleWeek: async () => {
      const promised = look(previewSalaries);
      const week = await ask('POST /v1/economy/settle-week', { loyalties: [] });
      if (!week?.settled) return 0;
      keep('the salaries', week.settlement.salary === promised, { promised, week });
      return -week.settlement.total;
    },

    travelPoor: async ({ economy, aircraft }) => {
      const balance = oneOf([-amount(), 0, Math.floor(rng() * 200)]);
      gameServer.switches.grant({ google_sub: player.googleSub, economy: { balance } });
      let change = balance - (economy?.balance ?? 0);
      for (const { instance_id, location_icao } of aircraft) {
        change += await travel(oneOf(airports), oneOf([null, instance_id]));
        change += await travel(location_icao ?? 'RKSI', null);
      }
      return change;
    },

    flyMission: async ({ aircraft }) => {
      const { instance_id, location_icao, lease } = oneOf(aircraft);
      const [from, to] = [oneOf(airports), oneOf(airports)];
      const cost = (await travel(location_icao ?? 'RKSI', null)) + (await travel(from, instance_id));
      const offer = {
        ...incheonToGimpoProposal,
        arr_icao: to,
        mission_type: oneOf(missionTypes),
        load_factor: rng(),
        variation: 0.875 + rng() / 4,
        route: { ...incheonToGimpoProposal.route, distance_nm: distanceBetween(from, to) },
      };
      // The header shows this factor during a reward event.
      const event = look(({ world, now }) => findRewardFactors(world.rewardEvents, 'ordinary', offer.mission_type, now));
      const token = await acceptOffer(player, instance_id, offer, from).catch(() => null);
      if (!token) return cost;
      const coupons = buildSpentCoupons((coupon) => (rng() < 0.3 ? giveCoupon(coupon) : null));
      const promised = look((context) => previewFlightPay(context, instance_id, from, offer, coupons));
      const mission = { offer_token: token, aircraft_instance_id: instance_id };
      if (lease) await ask('POST /v1/missions/lease-bind', { ...mission, acceptance: true, ...coupons });
      else if (Object.values(coupons).some(Boolean)) await ask('POST /v1/missions/consume-items', { ...mission, ...coupons });
      if (rng() < 0.1) {
        await ask(oneOf(['POST /v1/missions/fail', 'POST /v1/missions/lease-abandon']), mission);
        return cost;
      }
      await landFlight(player, token, instance_id, promised.crew);
      const paid = (await ask('POST /v1/missions/complete', { offer_token: token }))?.settlement;
      if (!paid) return cost;
      // The screens can't foresee the bonuses for weather and continent. The fuel can cost less than they show, because the
      // player's level and the airports can make it cheaper. Each part of the pay is rounded by itself, so the sum can differ a
      // little.
      const { base_reward, reward_after_premium: reward = 0, weather_bonus, continent_bonus, fuel_cost } = paid;
      const difference = reward - promised.reward * event.cash - weather_bonus - continent_bonus;
      const isBasePaid = base_reward === Math.round(promised.base * event.cash);
      const isPaid = isBasePaid && Math.abs(difference) <= 3 * event.cash && fuel_cost <= promised.fuelCost + 1;
      keep('the pay of a flight', isPaid, { promised, event, paid, offer });
      return cost + paid.net_earned;
    },

    buyNew: async () => {
      const bought = await ask('POST /v1/aircraft/purchase', { ...newAircraft(), discount_item_id: null });
      return -(bought?.purchase.price ?? 0);
    },
    buyUsed: async ({ company }) => {
      const destination_icao = company?.hub?.icao ?? 'RKSI';
      const wish = { ...newAircraft(), destination_icao, life_ratio: 0.5, reg_country: 'KR' };
      return -((await ask('POST /v1/market/used/purchase', wish))?.breakdown.total ?? 0);
    },
    lease: async () => -((await ask('POST /v1/aircraft/lease', newAircraft()))?.lease.weekly_fee ?? 0),
    // Returns 0 even if the company has paid to renew a lease, because the test reads these payments from `lease_renewals` in the
    // state.
    endLease: async ({ aircraft }) => {
      const leased = aircraft.flatMap(({ instance_id, lease }) =>
        lease ? [{ instance_id, expected_due_at: lease.lease_due_at }] : [],
      );
      if (leased.length > 0) await ask(oneOf(['POST /v1/aircraft/renew-lease', 'POST /v1/aircraft/return-lease']), oneOf(leased));
      return 0;
    },
    sell: async ({ aircraft }) => {
      const { instance_id } = oneOf(aircraft);
      return aircraft.length > 1 ? ((await ask('POST /v1/aircraft/sell', { instance_id }))?.sale.price ?? 0) : 0;
    },
    ferry: async ({ aircraft }) => {
      const wish = { aircraft_instance_id: oneOf(aircraft).instance_id, to_icao: oneOf(airports), kind: 'FERRY' as const };
      return -((await ask('POST /v1/operations/relocate', wish))?.relocation.cost ?? 0);
    },
    arrive: async ({ aircraft }) => {
      for (const { instance_id, transit_to_icao, transit_arrives_at } of aircraft) {
        const transit = {
          aircraft_instance_id: instance_id,
          to_icao: transit_to_icao ?? '',
          expected_arrives_at: transit_arrives_at,
        };
        if (transit_to_icao) await ask('POST /v1/operations/transit/arrive', transit);
      }
      return 0;
    },

    startMaintenance: async ({ aircraft }) => {
      const aircraft_instance_id = oneOf(aircraft).instance_id;
      const promised = look((context) => previewMaintenance(context, aircraft_instance_id));
      const wish = { aircraft_instance_id, cost_item_id: null, time_item_id: null };
      const started = await ask('POST /v1/maintenance/start', wish);
      if (!started) return 0;
      const { cost, duration_sec } = started.session;
      keep('the price of a maintenance', cost === promised.cost && duration_sec === promised.minutes * 60, { promised, started });
      return -cost;
    },
    endMaintenance: async ({ maintenance }) => {
      for (const { session_id } of maintenance) {
        if (rng() < 0.3) return (await ask('POST /v1/maintenance/cancel', { session_id }))?.refund ?? 0;
        await ask('POST /v1/maintenance/complete', { session_id });
      }
      return 0;
    },

    buyItem: async ({ company }) => {
      const icao = company?.current_airport_icao ?? '';
      const { items } = await player.call('GET /v1/shop', { icao });
      return -((await ask('POST /v1/shop/buy', { icao, item_id: oneOf(items).item_id }))?.purchase.price ?? 0);
    },
    // Sells only one kind of item at a time. If one item can't be sold, the server refuses the whole request.
    sellItems: async ({ inventory }) => {
      const item_ids = inventory.length > 0 ? [oneOf(inventory).item_id] : [];
      return (await ask('POST /v1/inventory/sell-all', { item_ids }))?.sale.total ?? 0;
    },

    draw: async () => {
      const drawn = await ask('POST /v1/gacha/roll', {
        role: oneOf(employeeRoles),
        count: oneOf([1, 5]),
      });
      return (drawn?.rolls ?? []).reduce((sum, { cash_amount = 0 }) => sum + cash_amount, 0);
    },
    hire: async ({ employees }) => {
      let paid = 0;
      for (const { instance_id, contract_status } of employees) {
        if (contract_status === 'CONTRACTED') continue;
        const call = oneOf(['hire', 'hire', 'fire']);
        if (call === 'fire') await ask('POST /v1/employees/fire', { instance_id });
        else paid += (await ask('POST /v1/employees/hire-contract', { instance_id }))?.contract.fee ?? 0;
      }
      return -paid;
    },
    assign: async ({ employees, aircraft, company }) => {
      const { instance_id, role } = oneOf(employees);
      const seat = {
        aircraft_instance_id: oneOf(aircraft).instance_id,
        pilot_slot: oneOf(cockpitSeats),
        icao: null,
      };
      const post = { aircraft_instance_id: null, pilot_slot: null, icao: company?.hub?.icao ?? null };
      const wish = { instance_id, ...(role === 'PILOT' ? seat : post) };
      return -((await ask('POST /v1/employees/assign', wish))?.relocation?.cost ?? 0);
    },
    giveBonus: async ({ employees }) => {
      const wish = { employee_instance_id: oneOf(employees).instance_id, multiplier: 1 };
      return -((await ask('POST /v1/operations/employee-bonus', wish))?.bonus.amount ?? 0);
    },
    promoteWithManuals: async ({ employees }) => {
      const { instance_id } = oneOf(employees);
      await ask('POST /v1/employees/convert-all-cards', { instance_id });
      return -((await ask('POST /v1/employees/promote-manual', { instance_id }))?.result.money_cost ?? 0);
    },
    promoteWithCards: async ({ employees }) => {
      const wish = { instance_id: oneOf(employees).instance_id, action: 'PROMOTE_WITH_CARD' as const };
      return -((await ask('POST /v1/employees/enhance', wish))?.enhance.money_cost ?? 0);
    },

    startCrew: async ({ aircraft, employees }) => {
      const { instance_id: aircraft_instance_id, location_icao } = oneOf(aircraft);
      const pilot = employees.find(({ role, status }) => role === 'PILOT' && status === 'UNASSIGNED');
      const seat = { aircraft_instance_id, pilot_slot: 'CAPTAIN', icao: null } as const;
      const seated = pilot && (await ask('POST /v1/employees/assign', { instance_id: pilot.instance_id, ...seat }));
      const way = { departure: location_icao ?? '', arrival: oneOf(airports) };
      const candidate = { ...exampleCrewFlight, ...way, missionType: oneOf(missionTypes), loadFactor: rng() };
      await ask('POST /v1/ai-missions/start', { aircraft_instance_id, candidate });
      return -(seated?.relocation?.cost ?? 0);
    },
    callCrewsBack: async ({ company }) => {
      const { sessions } = await player.call('POST /v1/ai-missions/resume', {});
      for (const { session_id, anchor_elapsed_sec: claimed_elapsed_sec } of sessions) {
        const home = { session_id, claimed_elapsed_sec, to_icao: company?.hub?.icao ?? '' };
        await ask(oneOf(['POST /v1/ai-missions/return-hub', 'POST /v1/ai-missions/cancel']), home);
      }
      return 0;
    },
    collectCrews: async () => {
      const { sessions } = await player.call('POST /v1/ai-missions/resume', {});
      let earned = 0;
      for (const session of sessions) {
        const { session_id, total_sec } = session;
        const promised = look((context) => previewCrewFare(context, session));
        const collected = await ask('POST /v1/ai-missions/collect', { session_id, claimed_elapsed_sec: total_sec });
        if (!collected) continue;
        const { base_reward, net_earned } = collected.settlement;
        keep('the fare of a crew', base_reward === promised, { promised, session, collected });
        earned += net_earned;
      }
      return earned;
    },
  };

  return {
    ...player,
    /**
     * Does one random thing. Returns its name, how it has changed the balance, and each price that wasn't the one on the screen.
     */
    act: async (state: CompanyStateOnServer) => {
      const [name, wish] = oneOf(Object.entries(wishes));
      const change = await wish(state).catch((error: unknown) => {
        // The player can't do this now, for example because the company has no aircraft left.
        if (error instanceof Error && error.message === 'NOTHING_TO_CHOOSE') return 0;
        throw error;
      });
      return { name, change, broken: broken.splice(0) };
    },
  };
};

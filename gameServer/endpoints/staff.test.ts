import { randomUUID } from 'node:crypto';
import { describe, expect, test } from 'vitest';
import { getBonusSkillCandidates } from '../../rules/staff/promotion.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { createAircraft } from '../fleet/createAircraft.ts';
import type { Aircraft, Employee } from '../playerGameState.ts';
import { pickRandomOne } from '../randomPick.ts';
import { refuseIfMissing } from '../refusals.ts';
import { drawStaff } from '../staff/recruitment.ts';
import { staffOf } from '../staff/staffMembers.ts';
import { promoteWithManuals } from '../staff/training.ts';
import { createTestCompany, employ } from '../testCompany.ts';
import { startTestGameServer } from '../testGameServer.ts';

const gameServer = await startTestGameServer();

describe('the player can get random job candidates', () => {
  test('random job candidates cost miles, and hiring one of them costs an extra fee', async () => {
    const { call, ask, change } = await createTestCompany(gameServer);
    const roll = { role: 'PILOT', count: 5 } as const;
    const { economy, rolls, employees, pity } = await call('POST /v1/gacha/roll', roll);
    expect(economy.special_currency).toBe(5);
    expect(rolls).toHaveLength(5);
    const isNew = (id: string | null) => employees.some((one) => one.instance_id === id && one.contract_status === 'PENDING');
    expect(rolls.every(({ instance_id }) => isNew(instance_id))).toBe(true);
    expect(pity.PILOT).toBeLessThanOrEqual(5);
    expect((await ask('POST /v1/gacha/roll', roll)).refusal).toBe('CONTRACT_PENDING');

    let { balance } = economy;
    for (const { employee } of (await call('GET /v1/employees/pending-contracts', {})).pending) {
      const hired = await call('POST /v1/employees/hire-contract', employee);
      expect(hired.contract.fee).toBeGreaterThan(0);
      expect(hired.employees).toMatchObject([{ contract_status: 'CONTRACTED', status: 'UNASSIGNED', location_icao: 'RKSI' }]);
      balance -= hired.contract.fee;
      expect(hired.economy.balance).toBe(balance);
      expect((await call('POST /v1/employees/hire-contract', employee)).contract.fee).toBe(0);
    }
    change(({ game }) => {
      game.economy.special_currency = 4;
    });
    expect((await ask('POST /v1/gacha/roll', roll)).refusal).toBe('INSUFFICIENT_FUNDS');
  });

  const drawWith = (luck: number, prepare?: (context: EndpointContext) => void) => async () => {
    const { change } = await createTestCompany(gameServer, prepare);
    return change((context) => drawStaff({ ...context, rng: () => luck }, { role: 'MECHANIC', count: 1 }).rolls[0]?.rolled_grade);
  };
  const expert = ({ game }: EndpointContext) => {
    game.economy.level = 37;
  };
  const patient = ({ game }: EndpointContext) => {
    game.pity.MECHANIC = 99;
  };
  test.each<[string, string, () => Promise<string | undefined>]>([
    ['grade C in 65.7 % of cases', 'C', drawWith(0.656)],
    ['grade R in 30.8 % of cases (lowest random number)', 'R', drawWith(0.658)],
    ['grade R in 30.8 % of cases (highest random number)', 'R', drawWith(0.9645)],
    ['grade SR in 3 % of cases', 'SR', drawWith(0.9655)],
    ['grade SSR in 0.5 % of cases', 'SSR', drawWith(0.9955)],
    ['grade C a little less often at a high level', 'R', drawWith(0.656, expert)],
    ['grade SSR after 99 draws without it', 'SSR', drawWith(0, patient)],
  ])('the grade of a random job candidate follows fixed probabilities: %s', async (_, grade, draw) =>
    expect(await draw()).toBe(grade),
  );

  test('after 99 job candidates without the best grade, the next one has it, and the grades after that are random again', async () => {
    const { change } = await createTestCompany(gameServer, patient);
    const { rolls } = change((context) => drawStaff({ ...context, rng: () => 0 }, { role: 'MECHANIC', count: 5 }));
    expect(rolls.map(({ rolled_grade }) => rolled_grade)).toEqual(['SSR', 'C', 'C', 'C', 'C']);
  });
});

describe('the player can change the crews of aircraft', () => {
  /** Adds a second aircraft at Jeju, and two pilots at the hub. */
  const prepare = (context: EndpointContext) => {
    const type = refuseIfMissing(context.reference.aircraft.getById('SP002'));
    const [first] = context.game.aircraft;
    const second = createAircraft(type, { at: 'RKPC' });
    context.game.aircraft.push(second);
    const pilots = [
      employ(context, 'PLT001', { current_rating: 'Single' }),
      employ(context, 'PLT002', { current_rating: 'Single' }),
    ];
    return { first: refuseIfMissing(first), second, pilots: pilots as [Employee, Employee] };
  };
  const createCrews = async () => {
    let crews: ReturnType<typeof prepare> | undefined;
    const company = await createTestCompany(gameServer, (context) => {
      crews = prepare(context);
    });
    const { first, second, pilots } = refuseIfMissing(crews);
    const [anna, ben] = pilots.map(({ instance_id }) => instance_id) as [string, string];
    const seat = (aircraft: Aircraft, captain_instance_id: string | null, copilot_instance_id: string | null = null) => ({
      aircraft_instance_id: aircraft.instance_id,
      captain_instance_id,
      copilot_instance_id,
    });
    return { ...company, first, second, anna, ben, seat };
  };

  test('crews can swap aircraft in one request, and the company pays for their journeys', async () => {
    const { call, first, second, anna, ben, seat } = await createCrews();
    const begun = await call('POST /v1/employees/assign-batch', { entries: [seat(first, anna), seat(second, ben)] });
    // One pilot has to travel to Jeju, 238 nautical miles away.
    expect(begun).toMatchObject({ relocation_cost: 119, economy: { balance: 999_881 } });
    expect(begun.movement?.employees).toEqual([{ instance_id: ben, location_icao: 'RKPC' }]);
    const swapped = await call('POST /v1/employees/assign-batch', { entries: [seat(second, anna), seat(first, null, ben)] });
    expect(swapped.relocation_cost).toBe(238);
    const { employees } = await call('GET /v1/employees', {});
    const at = (aircraft: Aircraft, pilot_slot: string) => ({
      assigned_aircraft_instance_id: aircraft.instance_id,
      location_icao: aircraft.location_icao,
      status: 'ASSIGNED',
      pilot_slot,
    });
    expect(employees.find(({ instance_id }) => instance_id === anna)).toMatchObject(at(second, 'CAPTAIN'));
    expect(employees.find(({ instance_id }) => instance_id === ben)).toMatchObject(at(first, 'COPILOT'));
    const left = await call('POST /v1/employees/assign-batch', { entries: [seat(first, null)] });
    expect(left).toMatchObject({ employees: [{ instance_id: ben, status: 'UNASSIGNED', pilot_slot: null }], economy: null });
  });

  const everyAircraft =
    (changes: Partial<Aircraft>) =>
    ({ game }: EndpointContext) => {
      for (const one of game.aircraft) Object.assign(one, changes);
    };
  type Crews = Awaited<ReturnType<typeof createCrews>>;
  test.each<[string, string, (context: EndpointContext) => void, (crews: Crews) => ReturnType<Crews['seat']>]>([
    [
      'a pilot without the rating',
      'PILOT_RATING',
      everyAircraft({ aircraft_type_id: 'MP001' }),
      ({ seat, first, anna }) => seat(first, anna),
    ],
    [
      'an aircraft on its way',
      'AIRCRAFT_NOT_AVAILABLE',
      everyAircraft({ transit_to_icao: 'RKSS' }),
      ({ seat, first, anna }) => seat(first, anna),
    ],
    ['one pilot for two seats', 'CREW_INVALID', () => undefined, ({ seat, first, anna }) => seat(first, anna, anna)],
    [
      "a journey that the company can't afford",
      'INSUFFICIENT_FUNDS',
      (context) => void context.book(-context.game.economy.balance, 'GRANT'),
      ({ seat, second, anna }) => seat(second, anna),
    ],
  ])('if one of several crew changes is impossible, none of them is made (problem: %s)', async (_, code, spoil, wish) => {
    const crews = await createCrews();
    const { call, ask, change, first, second, ben, seat } = crews;
    const before = (await call('POST /v1/employees/assign-batch', { entries: [seat(first, ben)] })).employees;
    change(spoil);
    const entries = [seat(second, null), wish(crews)];
    expect((await ask('POST /v1/employees/assign-batch', { entries })).refusal).toBe(code);
    expect((await call('GET /v1/employees', {})).employees).toEqual(expect.arrayContaining([...before]));
  });

  test("a hired crew can't be changed while it is flying", async () => {
    const { call, ask, change, first, second, anna, ben, seat } = await createCrews();
    await call('POST /v1/employees/assign-batch', { entries: [seat(first, anna)] });
    change(({ game }) => void game.aiSessions.push(flightOf(first.instance_id, anna)));
    const refusalOf = async (entries: ReturnType<typeof seat>[]) =>
      (await ask('POST /v1/employees/assign-batch', { entries })).refusal;
    expect(await refusalOf([seat(first, ben)])).toBe('CREW_IN_AI_MISSION');
    expect(await refusalOf([seat(second, anna)])).toBe('CREW_IN_AI_MISSION');
  });
});

const flightOf = (aircraft_instance_id: string, pilot_instance_id: string): EndpointContext['game']['aiSessions'][number] => ({
  session_id: randomUUID(),
  aircraft_instance_id,
  pilot_instance_id,
  copilot_instance_id: null,
  status: 'ACTIVE',
  dep_icao: 'RKSI',
  arr_icao: 'RKPC',
  mission_type: 'PAX',
  distance_nm: 238,
  total_sec: 7000,
  anchor_elapsed_sec: 0,
  started_at: new Date().toISOString(),
  completed_at: null,
  reward_snapshot: { estimated_reward: 0, cruise_speed_kts: 120, load_factor: 1, cargo_capacity_kg: 0 },
});

test('the office has room for one dispatcher, who travels there for free', async () => {
  const { call, ask, change } = await createTestCompany(gameServer);
  const [first, second] = change((context) =>
    ['DSP001', 'DSP002'].map((typeId) => employ(context, typeId, { location_icao: 'RKPC' }).instance_id),
  ) as [string, string];
  const work = (instance_id: string, icao: string | null) => ({
    instance_id,
    aircraft_instance_id: null,
    pilot_slot: null,
    icao,
  });
  const came = await call('POST /v1/employees/assign', work(first, 'RKSI'));
  expect(came).toMatchObject({ economy: null, relocation: { from_icao: 'RKPC', to_icao: 'RKSI', cost: 0 } });
  expect(came.employees).toMatchObject([{ status: 'ASSIGNED', assigned_icao: 'RKSI', location_icao: 'RKSI' }]);
  expect((await ask('POST /v1/employees/assign', work(second, 'RKSI'))).refusal).toBe('NO_SEAT');
  await call('POST /v1/employees/assign', work(first, null));
  await call('POST /v1/employees/assign', work(second, 'RKSI'));
});

describe('the player can promote employees', () => {
  const createTrainee = async (changes: Partial<Employee>) => {
    const company = await createTestCompany(gameServer);
    const instance_id = company.change((context) => employ(context, 'PLT001', { grade: 'C', ...changes }).instance_id);
    const quote = () => company.call('GET /v1/employees/enhancement-quote', { instance_id });
    return { ...company, instance_id, quote };
  };

  test('a promotion with duplicate cards (one for each time that the employee came up again as a job candidate) always succeeds, at the price that the player was shown', async () => {
    const { call, ask, instance_id, quote } = await createTrainee({ dup_cards: 19, current_rating: 'Single' });
    const promote = async (changes: object = {}) => {
      const { money_cost: expected_money_cost, enhancement_tier: expected_tier } = await quote();
      const price = { expected_money_cost, expected_tier, ...changes };
      return ask('POST /v1/employees/enhance', { instance_id, action: 'PROMOTE_WITH_CARD', ...price });
    };
    expect((await promote({ expected_money_cost: 1 })).refusal).toBe('QUOTE_CHANGED');
    // A single-engine pilot earns 1000 dollars a week. Each tier costs five weeks' pay more than the tier before.
    for (const [tier, cost] of [5000, 10_000, 15_000, 20_000].entries()) {
      expect((await promote()).data).toMatchObject({
        enhance: { money_cost: cost, from_tier: tier, to_tier: tier + 1 },
        employee: { enhancement_tier: tier + 1, bonus_skill_id: tier === 3 ? expect.stringMatching(/^P/) : null },
      });
    }
    expect((await promote()).refusal).toBe('LAST_TIER');
    const { employees, economy } = await call('GET /v1/state/sync', {});
    expect(employees.at(-1)).toMatchObject({ dup_cards: 0 });
    expect(economy?.balance).toBe(950_000);
  });

  test.each([
    ['the draw is lucky', 0.24, 4],
    ['the draw is unlucky', 0.26, 3],
  ])(
    'promoting an employee to the highest tier with training manuals succeeds one time in four, and costs the same if it fails (case: %s)',
    async (_, luck, tier) => {
      const { call, change, instance_id } = await createTrainee({ enhancement_tier: 3, current_rating: 'Single' });
      const { result } = change((context) => {
        context.game.company.training_manual = 12;
        return promoteWithManuals({ ...context, rng: () => luck }, { instance_id });
      });
      expect(result).toMatchObject({ success: tier === 4, money_cost: 20_000 });
      const { employees, economy, company } = await call('GET /v1/state/sync', {});
      expect(employees.at(-1)?.enhancement_tier).toBe(tier);
      expect([economy?.balance, company?.training_manual]).toEqual([980_000, 2]);
    },
  );

  test('an employee at the highest promotion tier can have only one skill replaced, but as often as the player likes', async () => {
    const { ask, change, instance_id } = await createTrainee({ enhancement_tier: 4 });
    const skill = change(({ reference }) => refuseIfMissing(reference.employees.getById('PLT001')).skill_1);
    const swap = async (swap_slot_skill_id: string | null, expected_reroll_count: number) => {
      const wish = { instance_id, swap_slot_skill_id, payment_mode: 'CASH', expected_reroll_count } as const;
      const { data, refusal } = await ask('POST /v1/employees/reroll-skill', wish);
      return refusal ?? refuseIfMissing(data?.employees[0]);
    };
    expect(await swap('P0P', 0)).toBe('SKILL_NOT_CHANGEABLE');
    const first = await swap(skill, 0);
    expect(first).toMatchObject({ swap_slot_original_skill_id: skill, skill_reroll_count: 1 });
    expect(await swap(null, 0)).toBe('QUOTE_CHANGED');
    const second = await swap(null, 1);
    expect(second).toMatchObject({ swap_slot_original_skill_id: skill, skill_reroll_count: 2 });
    const [one, other] = [first, second].map((person) => typeof person === 'object' && person.swap_slot_skill_id);
    expect(new Set([skill, 'P0P', null, one]).size).toBe(4);
    // The second replacement can bring back the original skill, so `skill` isn't compared here.
    expect(new Set(['P0P', null, one, other]).size).toBe(4);
  });

  test('if a newer version of the game gives people other skills, nobody has a skill twice, or loses one that was paid for', async () => {
    const { change } = await createTestCompany(gameServer);
    const staff = change((context) =>
      Array.from({ length: 20 }, () => context.reference.employees.getAll()).flatMap((people) =>
        people.map(({ id, role, grade, skills }) => {
          const [passive = '', ...own] = skills.map(({ skill_id }) => skill_id ?? '');
          // In the earlier version, at least the last skill was another one.
          const kept = own.slice(0, Math.floor(Math.random() * own.length));
          const others = getBonusSkillCandidates(role, grade, [passive, ...kept]).toSorted(() => Math.random() - 0.5);
          const before = [...kept, ...others.splice(0, own.length - kept.length)];
          const [bonus = '', swapped = ''] = others;
          const original = pickRandomOne([...before, bonus, null], Math.random) ?? null;
          const { instance_id } = employ(context, id, {
            enhancement_tier: 4,
            bonus_skill_id: bonus,
            swap_slot_skill_id: original && swapped,
            swap_slot_original_skill_id: original,
          });
          const mustStay = [...kept, ...(own.includes(bonus) ? [] : [bonus])].filter((skill) => skill !== original);
          return { instance_id, count: skills.length + 1, mustStay, swapped: original && swapped };
        }),
      ),
    );
    const members = change(({ game, reference }) => staffOf(game, reference));
    for (const { instance_id, count, mustStay, swapped } of staff) {
      const skills = members.find(({ server_instance_id }) => server_instance_id === instance_id)?.skills ?? [];
      const ids = skills.map(({ skill_id }) => skill_id);
      expect(new Set(ids).size).toBe(count);
      expect(ids).toEqual(expect.arrayContaining(mustStay));
      if (swapped) expect(skills.find(({ skill_id }) => skill_id === swapped)?.enhancement_grade).toBeDefined();
    }
  });
});

test('duplicate cards (one for each time that an employee came up again as a job candidate) can be turned into training manuals', async () => {
  const { call, ask, change } = await createTestCompany(gameServer);
  const instance_id = change(
    (context) => employ(context, 'PLT001', { grade: 'SR', dup_cards: 3, current_rating: 'Jet' }).instance_id,
  );
  expect((await call('POST /v1/employees/convert-card', { instance_id })).training_manual).toBe(5);
  expect((await call('POST /v1/employees/convert-all-cards', { instance_id })).training_manual).toBe(15);
  expect((await ask('POST /v1/employees/convert-all-cards', { instance_id })).refusal).toBe('CARDS_MISSING');

  const bonus = (multiplier: number) =>
    ask('POST /v1/operations/employee-bonus', { employee_instance_id: instance_id, multiplier });
  expect((await bonus(2)).data?.bonus).toMatchObject({ amount: 2 * (3800 + 1400), loyalty: 90 });
  expect((await bonus(-2)).refusal).toBe('INVALID_REQUEST');

  const dismissed = await call('POST /v1/employees/fire', { instance_id });
  expect(dismissed.employees.map(({ role }) => role)).toEqual(['HR']);

  const [last] = dismissed.employees;
  expect((await ask('POST /v1/employees/fire', { instance_id: refuseIfMissing(last).instance_id })).refusal).toBe('LAST_HR');
  // In earlier versions a company could dismiss its last HR employee. Such a company now gets a new one.
  change(({ game }) => {
    game.employees = [];
  });
  const { employees } = await call('GET /v1/state/sync', {});
  expect(employees).toMatchObject([{ employee_type_id: 'HRM005', status: 'ASSIGNED', assigned_icao: 'RKSI' }]);
});

/*
 * Sends the server one changing request after another for freshly made companies and, after each
 * answer, compares the company in the save with the company on the server. The changing requests
 * go through `change`; `call` and `ask` fetch values that a later request needs, such as a
 * campaign id or an offer token. The tests share one server with its clock, and the names in
 * `answered` pile up from test to test. The last test reads that set, so it needs the tests above
 * it to have run first.
 */
import { afterEach, expect, test } from 'vitest';
import type { EndpointContext } from '../../gameServer/endpointDefinition.ts';
import { addItems } from '../../gameServer/inventory.ts';
import { addCaptainToAircraft, employ } from '../../gameServer/testCompany.ts';
import { exampleCrewFlight, incheonToGimpoProposal } from '../../gameServer/testFlightRequests.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { addInventoryItem } from '../save/channels/inventory.ts';
import { type MutationBody, type MutationName, type MutationReplyData, V1_MUTATIONS } from '../serverLink/serverCalls.ts';
import { openTestCompany } from './testSaveWithServer.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;
/**
 * Moves the server's clock, so no test has to wait: `pass(DAY_SEC / 2)` puts it 43,200 seconds
 * ahead.
 */
const pass = (seconds: number) => switches.clock({ advance_sec: seconds });
// The server outlives each test, so a clock left eight days ahead would carry over to the next
// company. Nothing but the clock is put back here; a test that announces a maintenance has to
// withdraw it itself.
afterEach(() => switches.clock({ reset: true }));
const DAY_SEC = 86_400;

/**
 * Names of the changes whose replies have passed the comparison, gathered across the tests.
 */
const answered = new Set<string>();

/**
 * Creates a company at Incheon with ten million dollars, a light aircraft and its captain. `change` sends a change, and then
 * compares save and server.
 */
const createCompany = async (prepare: (turn: EndpointContext) => void = () => undefined) => {
  // Filled in by the callback below, which must have run before the last line hands the id to the
  // test.
  let captain = '';
  const company = await openTestCompany(gameServer, (turn) => {
    const { game } = turn;
    turn.book(9_000_000, 'GRANT');
    Object.assign(game.economy, { level: 20, reputation: 60, special_currency: 50 });
    captain = addCaptainToAircraft(turn, { dup_cards: 30 }).instance_id;
    // Runs last, so a test can add to or overwrite what was just set up, including the aircraft
    // and the captain.
    prepare(turn);
  });

  const change = async <Name extends MutationName>(name: Name, body: MutationBody<Name>): Promise<MutationReplyData<Name>> => {
    // The text mixes the body with the number of names answered so far. Starting the same
    // maintenance again after a cancellation therefore gives a new text, because two names were
    // added in between. It isn't unique for each call: the second, third and fourth equal
    // promotions share one text, since a name that is already in the set doesn't make it grow.
    const result = await company.v1Caller.mutate(name, body, `wish ${answered.size} ${JSON.stringify(body)}`);
    if (!result.ok) throw new Error(`${name}: ${result.code} ${result.message}`);
    // Has to come before the comparison: after these replies the save agrees only once the page
    // has done its share.
    await actAsPage(name, result.data);
    const { saved, onServer } = await company.compare();
    expect(saved, name).toEqual(onServer);
    // Stands after the comparison, so a name whose save and server differ never counts as covered.
    answered.add(name);
    return result.data;
  };
  /** Does what the page does after some replies: adds items that were found on a flight, and copies the server's money. */
  const actAsPage = async (name: MutationName, data: unknown) => {
    if (name === 'missionComplete') {
      // `data` arrives as unknown because the name and the reply type aren't linked here; the
      // check of the name above is what justifies the cast.
      const { settlement } = data as MutationReplyData<'missionComplete'>;
      for (const id of settlement.drops) addInventoryItem(company.gameState, id, 'DROP', gameServer.now());
    }
    if (name === 'settleWeek') {
      // Asks the server afresh, because the money after the settlement is wanted and not the
      // figures from when the company was opened.
      const { economy } = (await company.readServer()).state;
      if (economy) company.applyEconomyMirror(economy);
    }
  };
  return { ...company, change, captain };
};

test('save and server agree after each change of money, names, hub, office and mails, and after a journey', async () => {
  const { change, call } = await createCompany();
  await change('loanBorrow', { amount: 20_000 });
  await change('loanRepay', { amount: 5000 });
  await change('accountRename', { target: 'company_name', name: 'Loom Air' });
  await change('officeUpgrade', {});
  await change('travel', { from_icao: null, to_icao: 'RKPC', aircraft_instance_id: null });
  await change('hubDesignate', { icao: 'RKSS' });
  // The mail must exist before the list is read, since the claim needs the campaign id from that
  // list.
  switches.mail({ special_amount: 7 });
  const { mails } = await call('GET /v1/reward-mails', {});
  await change('rewardMailClaim', { campaign_id: mails[0]?.campaign_id ?? '' });
  await change('feedbackSubmit', { type: 'BUG', content: 'The coffee is cold.' });
  await change('airportReport', { airport_icao: 'RKPC', reason: 'NO_APPROACH' });
  // Eight days, or 691,200 seconds, so that more than a full week has gone by when the week is
  // settled.
  pass(8 * DAY_SEC);
  await change('settleWeek', { loyalties: [] });
});

test('save and server agree after each purchase, lease, move, maintenance and sale of an aircraft', async () => {
  // Gives four item ids, from ITM_BP_C172_ENGINE to ITM_BP_C172_GEAR, which are put into the
  // inventory for the craft request further down.
  const blueprints = ['ENGINE', 'PROP', 'BODY', 'GEAR'].map((part) => `ITM_BP_C172_${part}`);
  const { change, aircraft: first } = await createCompany((turn) => {
    addItems(turn, [...blueprints, 'ITM_MAINT_COST_S']);
    for (const one of turn.game.aircraft) one.hobbs_hours = 10;
    employ(turn, 'MEC001', { status: 'ASSIGNED', assigned_icao: 'RKSI' });
  });
  const arrive = async (aircraft_instance_id: string, to_icao: string) => {
    // The clock has to move first, because an aircraft under way can't be reported as arrived at
    // the moment it leaves.
    pass(DAY_SEC / 2);
    await change('transitArrive', { aircraft_instance_id, to_icao, expected_arrives_at: null });
  };
  // Shared by the two purchases and the lease. The lease overrides the registration with HL2000,
  // because HL1000 is already taken by then.
  const wish = { aircraft_type_id: 'SP001', pickup_icao: 'RKPC', registration: 'HL1000' };
  const bought = await change('purchaseAircraft', { ...wish, discount_item_id: null });
  await arrive(bought.aircraft.instance_id, 'RKSI');
  await change('marketUsedPurchase', { ...wish, destination_icao: 'RKSI', reg_country: 'KR', life_ratio: 0.4 });

  const maintain = { aircraft_instance_id: first, cost_item_id: 'ITM_MAINT_COST_S', time_item_id: null };
  const { session } = await change('maintenanceStart', maintain);
  // Cancelling frees the aircraft, so the same request can start a second session. That one runs
  // for an hour of server time and is completed under its own session id.
  await change('maintenanceCancel', { session_id: session.session_id });
  const again = await change('maintenanceStart', maintain);
  pass(3600);
  await change('maintenanceComplete', { session_id: again.session.session_id });

  // Takes the first aircraft to RKPC and back to RKSI, once for each kind of move. Each move has
  // to arrive before the next one starts.
  await change('relocateAircraft', { aircraft_instance_id: first, to_icao: 'RKPC', kind: 'FERRY' });
  await arrive(first, 'RKPC');
  await change('relocateAircraft', { aircraft_instance_id: first, to_icao: 'RKSI', kind: 'HUB_MOVE' });
  await arrive(first, 'RKSI');
  await change('travel', { from_icao: null, to_icao: 'RKSS', aircraft_instance_id: first });

  const { craft } = await change('craftAircraft', { craft_type: 'C172', location_icao: null });
  await change('craftGrade', { instance_id: craft.instance_id, grade: 'SR' });
  // Comes after the maintenance, the moves and the journey, which all need this aircraft.
  await change('sellAircraft', { instance_id: first });

  const leased = await change('leaseAircraft', { ...wish, pickup_icao: 'RKSI', registration: 'HL2000' });
  const { instance_id, lease } = leased.aircraft;
  pass(8 * DAY_SEC);
  // Names the due date from the lease reply as the one to be extended. The return must follow the
  // renewal, as it ends the lease.
  await change('renewLeasedAircraft', { instance_id, expected_due_at: lease?.lease_due_at ?? '' });
  await change('returnLeasedAircraft', { instance_id });
});

test('save and server agree after each change of the staff, and each purchase and sale of items', async () => {
  const { change, call, captain, aircraft } = await createCompany(({ game }) => {
    game.company.training_manual = 100;
  });
  const { employees } = await change('gachaRoll', { role: 'PILOT', count: 5 });
  // Not every drawn card needs to be an offer of a contract; only those still pending can be
  // hired.
  const drawn = employees.filter(({ contract_status }) => contract_status === 'PENDING');
  for (const { instance_id } of drawn) await change('hireContract', { instance_id });
  const dispatcher = await change('gachaRoll', { role: 'DISPATCHER', count: 1 });
  const { instance_id = '' } = dispatcher.employees.find(({ contract_status }) => contract_status === 'PENDING') ?? {};
  await change('hireContract', { instance_id });
  await change('employeeAssign', { instance_id, aircraft_instance_id: null, pilot_slot: null, icao: 'RKSI' });
  await change('employeeBonus', { employee_instance_id: instance_id, multiplier: 2 });
  // Dismissal comes last, because the assignment and the bonus need the dispatcher on the staff.
  await change('employeeFire', { instance_id });

  // Moves the captain to the right-hand seat and leaves the left one empty, in a single batch
  // entry.
  const seats = { aircraft_instance_id: aircraft, captain_instance_id: null, copilot_instance_id: captain };
  await change('employeeAssignBatch', { entries: [seats] });
  await change('convertCard', { instance_id: captain });
  // Four promotions paid with the 30 duplicate cards from `createCompany`. They must come before
  // `convertAllCards`, which uses up the remaining cards.
  for (let tier = 0; tier < 4; tier += 1) {
    await change('enhanceEmployee', { instance_id: captain, action: 'PROMOTE_WITH_CARD' });
  }
  await change('convertAllCards', { instance_id: captain });
  await change('promoteManual', { instance_id: drawn[0]?.instance_id ?? '' });
  const { state } = { state: await call('GET /v1/state/sync', {}) };
  // Read only after the promotions, so that the request names the bonus skill the captain has now,
  // or null if there is none.
  const bonus = state.employees.find((one) => one.instance_id === captain)?.bonus_skill_id ?? null;
  await change('rerollSkill', {
    instance_id: captain,
    swap_slot_skill_id: bonus,
    payment_mode: 'CASH',
    expected_reroll_count: 0,
  });

  const { items } = await call('GET /v1/shop', { icao: 'RKSI' });
  for (const { item_id } of items.slice(0, 3)) await change('shopBuy', { icao: 'RKSI', item_id });
  // Of the three items bought, the first is sold singly here and the second and third go together
  // in the next request.
  await change('inventorySell', { item_id: items[0]?.item_id ?? '', quantity: 1 });
  await change('inventorySellAll', { item_ids: items.slice(1, 3).map(({ item_id }) => item_id) });
});

test('save and server agree when hired crews take off, are called back and are paid', async () => {
  const { change, aircraft } = await createCompany();
  // The three flights use the same aircraft, so each session has to be ended before `start` is
  // called again: by cancelling, by returning to the hub and landing there, and by collecting the
  // pay.
  const start = async () =>
    (await change('aiMissionStart', { aircraft_instance_id: aircraft, candidate: exampleCrewFlight })).session;
  await change('aiMissionCancel', { session_id: (await start()).session_id });
  await change('aiMissionReturnHub', { session_id: (await start()).session_id, to_icao: 'RKSI', claimed_elapsed_sec: 10 });
  pass(DAY_SEC);
  await change('transitArrive', { aircraft_instance_id: aircraft, to_icao: 'RKSI', expected_arrives_at: null });
  const { session_id, total_sec } = await start();
  // Lets exactly the planned duration pass, so that the claimed time matches the time on the
  // server's clock.
  pass(total_sec);
  await change('aiMissionCollect', { session_id, claimed_elapsed_sec: total_sec });
});

test('save and server agree after the player completes, breaks off or crashes a mission, or takes a check ride', async () => {
  const coupons = { fuel_item_id: 'ITM_FUEL_A', xp_item_id: 'ITM_XP_BOOST_A' };
  const { change, call, ask, captain, aircraft } = await createCompany((turn) => addItems(turn, Object.values(coupons)));
  // Signs one offer for the route and returns its token with the aircraft, the pair on which the
  // mission requests below build their bodies.
  const accept = async (dep_icao: string, arr_icao: string) => {
    const offers = [{ ...incheonToGimpoProposal, arr_icao }];
    const signed = await change('missionSignOffers', { dep_icao, assigned_aircraft_instance_id: aircraft, offers });
    return { offer_token: signed.offers[0]?.token ?? '', aircraft_instance_id: aircraft };
  };
  const landing = {
    captain_instance_id: captain,
    copilot_instance_id: null,
    xp_elapsed_sec: 600,
    landing_grade: 'Crash',
  } as const;

  const paid = await accept('RKSI', 'RKSS');
  await change('missionConsumeItems', { ...paid, ...coupons });
  await change('missionPrepareComplete', { ...paid, ...landing, time_policy: 'COMPLETE_CLICK_V1' });
  // Completing the flight brings the aircraft from RKSI to RKSS. The crashed, abandoned and
  // interrupted missions don't move it, so every later offer departs from RKSS.
  await change('missionComplete', paid);
  await change('missionCrash', await accept('RKSS', 'RKSI'));

  const brokenOff = await accept('RKSS', 'RKSI');
  await change('missionLeaseBind', brokenOff);
  await change('missionLeaseAbandon', brokenOff);

  const shutDown = await accept('RKSS', 'RKSI');
  // Announced after the offer was signed, so the mission is under way when the shutdown comes. It
  // begins after 300 seconds, and the 400 that pass below lie beyond that. The completion must
  // quote the revision of this announcement.
  switches.maintenance({ in_minutes: 5 });
  const revision = (await ask('GET /v1/company', {})).maintenance?.revision ?? 0;
  pass(400);
  await change('missionMaintenanceComplete', { ...shutDown, ...landing, revision, position: { lat: 37.46, lon: 126.44 } });
  // Ends the shutdown before the check ride, whose requests need a server at work.
  switches.maintenance({ withdraw: true });

  await change('checkRidePay', { rating_index: 1 });
  const { offer } = await call('POST /v1/missions/check-ride/offer', { rating_index: 1 });
  await change('checkRideGrant', { offer_token: offer.token, flight_seconds: 3600 });
});

test('the tests above compare save and server after every kind of change that the program can request', () => {
  const writtenByTheirCallers = Object.entries(V1_MUTATIONS)
    .filter(([, path]) => path.startsWith('/v1/migration/') || path.startsWith('/v1/account/'))
    .map(([name]) => name);
  // Both lists follow the order of V1_MUTATIONS, so they can be compared directly. `accountRename`
  // is taken out because the first test covers it although its path belongs to the account. A
  // newly added mutation makes this fail until some test sends it through `change`.
  expect(Object.keys(V1_MUTATIONS).filter((name) => !answered.has(name))).toEqual(
    writtenByTheirCallers.filter((name) => name !== 'accountRename'),
  );
});

/**
 * Lets a tester control the running server. In a test, each switch is a function, such as `gameServer.switches.rewardEvent(…)`.
 * From outside, the same switch is a POST request to "/_test/reward-event". A switch that changes a game acts on the player with
 * the given `google_sub`, or else on the player who sent the last request.
 */
import { randomUUID } from 'node:crypto';
import type { ServerEconomy } from '../rules/records/server/company.ts';
import {
  absentIfNull,
  anything,
  type FieldShapes,
  listOf,
  nonEmptyText,
  number,
  oneOf,
  positiveWholeNumber,
  type ShapeValue,
  shapeWithOnlyFields,
  trueOrFalse,
  wholeNumber,
} from '../rules/valueShapes.ts';
import type { RandomNumberGenerator, ServerClock } from './clockAndRandomNumbers.ts';
import { announceBoostedContractRewards, boostReward, updateBoard } from './contracts/board.ts';
import type { EndpointContext } from './endpointDefinition.ts';
import { inventPlayers } from './players/inventPlayers.ts';
import type { LiveMap } from './players/liveMap.ts';
import { forceRivalToClaimContract } from './players/rivals.ts';
import { readRequest } from './readRequest.ts';
import { refuseIfMissing } from './refusals.ts';
import type { RequestTurns } from './requestTurns.ts';
import { sendMailToAll } from './rewardMails.ts';
import { announceShutdown, withdrawShutdown } from './shutdownNotice.ts';
import type { DeliberateRequestFaults } from './transport/deliberateRequestFaults.ts';
import type { EventSocket } from './transport/eventSocket.ts';
import type { LoggedRequest, RequestLog } from './transport/requestLog.ts';

interface SwitchServices {
  readonly turns: RequestTurns;
  readonly clock: ServerClock;
  readonly chance: RandomNumberGenerator;
  readonly faults: DeliberateRequestFaults;
  readonly log: RequestLog;
  readonly events: EventSocket;
  readonly liveMap: LiveMap;
}

const everyKind = ['ordinary', 'global', 'ai'] as const;

const target = { path: nonEmptyText, count: absentIfNull(positiveWholeNumber), google_sub: absentIfNull(nonEmptyText) };

type GrantableEconomy = Pick<
  ServerEconomy,
  'balance' | 'special_currency' | 'loan_amount' | 'xp' | 'level' | 'reputation' | 'next_settlement_at'
>;

/** What `grant` can set. Fields that are missing stay as they are. */
const grantable = {
  google_sub: absentIfNull(nonEmptyText),
  economy: absentIfNull(
    shapeWithOnlyFields<Partial<GrantableEconomy>>({
      balance: absentIfNull(wholeNumber),
      special_currency: absentIfNull(wholeNumber),
      loan_amount: absentIfNull(wholeNumber),
      xp: absentIfNull(wholeNumber),
      level: absentIfNull(positiveWholeNumber),
      reputation: absentIfNull(number),
      next_settlement_at: absentIfNull(nonEmptyText),
    }),
  ),
  items: absentIfNull(listOf(shapeWithOnlyFields({ item_id: nonEmptyText, quantity: positiveWholeNumber }))),
  training_manual: absentIfNull(wholeNumber),
  office_level: absentIfNull(positiveWholeNumber),
  pilot_rating_index: absentIfNull(wholeNumber),
};
type Grant = { readonly [Name in keyof typeof grantable]: ShapeValue<(typeof grantable)[Name]> };

const given = (record: object): object => Object.fromEntries(Object.entries(record).filter(([, value]) => value !== undefined));

const grant = (context: EndpointContext, wish: Grant): void => {
  const { game, time } = context;
  const { balance = game.economy.balance, ...rest } = wish.economy ?? {};
  context.book(balance - game.economy.balance, 'GRANT');
  Object.assign(game.economy, given(rest));
  const { training_manual, office_level, pilot_rating_index } = wish;
  Object.assign(game.company, given({ training_manual, office_level, pilot_rating_index }));
  for (const { item_id, quantity } of wish.items ?? []) {
    game.inventory = [...game.inventory.filter((item) => item.item_id !== item_id), { item_id, quantity, acquired_at: time }];
  }
};

/** The options as a tester gives them. Those that can be undefined are optional. */
type Given<Options> = Partial<Options> & {
  readonly [Name in keyof Options as undefined extends Options[Name] ? never : Name]: Options[Name];
};

/** Creates a switch, which checks its options and then acts. The shapes also give the options their types. */
const takes =
  <Options extends object, Answer>(fields: FieldShapes<Options>, act: (options: Options) => Answer) =>
  (options: Given<Options>): Answer =>
    act(readRequest(fields, options));

export const createTesterSwitches = ({ turns, clock, chance, faults, log, events, liveMap }: SwitchServices) => {
  const inGame = <Answer>(googleSub: string | undefined, change: (context: EndpointContext) => Answer): Answer =>
    turns.change(refuseIfMissing(turns.accounts.find(googleSub ?? log.lastCaller() ?? ''), 'USER_NOT_FOUND'), change);

  return {
    /** Applies the next matching request, then cuts the connection: the client must ask again. */
    drop: takes(target, (order) => faults.order({ kind: 'drop', ...order })),
    /** Refuses the next matching request without applying it. With an `inner_code` this is a refusal by the game's rules. */
    refuse: takes(
      {
        ...target,
        status: absentIfNull(positiveWholeNumber),
        code: absentIfNull(nonEmptyText),
        inner_code: absentIfNull(nonEmptyText),
        retryable: absentIfNull(trueOrFalse),
      },
      (order) => faults.order({ kind: 'refuse', ...order }),
    ),
    /** Delays the next matching request: before it is applied, or with `after_apply` before it is answered. */
    delay: takes({ ...target, ms: wholeNumber, after_apply: absentIfNull(trueOrFalse) }, (order) =>
      faults.order({ kind: 'delay', ...order }),
    ),
    /** Cuts every connection, until this is called with `on: false`. */
    offline: takes({ on: trueOrFalse }, ({ on }) => {
      faults.setOffline(on);
      if (on) events.cut();
    }),
    /** Cancels all faults that are still waiting for a request, and ends `offline`. */
    calm: takes({}, () => {
      faults.clear();
      faults.setOffline(false);
    }),
    clock: takes(
      { advance_sec: absentIfNull(number), reset: absentIfNull(trueOrFalse) },
      ({ advance_sec = 0, reset = false }) => {
        if (reset) clock.reset();
        clock.advance(advance_sec * 1000);
        return { now: new Date(clock.now()).toISOString() };
      },
    ),
    /** `seed` makes the random draws repeatable. `ai_total_sec` is how long each flight of a hired crew takes from now on. */
    pace: takes(
      { seed: absentIfNull(wholeNumber), ai_total_sec: absentIfNull(positiveWholeNumber) },
      ({ seed, ai_total_sec }) => {
        if (seed !== undefined) chance.seed(seed);
        if (ai_total_sec !== undefined) {
          turns.runWorld(({ world }) => {
            world.aiTotalSec = ai_total_sec;
          });
        }
      },
    ),
    /** Adds simulated players, who appear on the map at once. With `claim` a simulated player takes a contract. */
    players: takes(
      { count: absentIfNull(wholeNumber), near: absentIfNull(nonEmptyText), claim: absentIfNull(trueOrFalse) },
      ({ count: more = 10, near, claim = false }) => {
        const claimed = turns.runWorld((context) => {
          if (near !== undefined) refuseIfMissing(context.reference.airports.getByIcao(near), 'AIRPORT_NOT_FOUND');
          inventPlayers(context.world, more, context.rng, near);
          return claim ? forceRivalToClaimContract(context) : null;
        });
        liveMap.move();
        return { claimed_contract_id: claimed };
      },
    ),
    /** Raises the pay of one contract, or of all. */
    boost: takes({ percent: number, contract_id: absentIfNull(nonEmptyText) }, ({ percent, contract_id }) =>
      turns.runWorld((context) => {
        updateBoard(context);
        const raised = context.world.contracts.filter((one) => contract_id === undefined || one.contract_id === contract_id);
        for (const contract of raised) boostReward(contract, percent / 100);
        announceBoostedContractRewards(context, raised);
      }),
    ),
    maintenance: takes(
      {
        in_minutes: absentIfNull(number),
        message: absentIfNull(nonEmptyText),
        downtime_minutes: absentIfNull(number),
        withdraw: absentIfNull(trueOrFalse),
      },
      ({ withdraw, ...shutdown }) =>
        turns.runWorld((context) => (withdraw ? withdrawShutdown(context) : announceShutdown(context, shutdown))),
    ),
    /** Sends any event to every client. */
    event: takes({ type: nonEmptyText, payload: anything }, ({ type, payload }) => events.announce(type, payload)),
    /** Sends a mail to every player, and an event that announces it. */
    mail: takes(
      {
        special_amount: absentIfNull(wholeNumber),
        subject: absentIfNull(nonEmptyText),
        body: absentIfNull(nonEmptyText),
        category: absentIfNull(oneOf('NOTICE', 'MAINTENANCE', 'EVENT', 'REWARD')),
      },
      ({ special_amount = 0, subject = 'A letter', body = 'Good luck!', category }) =>
        turns.runWorld((context) => {
          const letter = { subject, body };
          const translations = { ko: letter, en: letter, ja: letter };
          sendMailToAll(context, { ...letter, special_amount, translations, ...(category && { category }) });
        }),
    ),
    rewardEvent: takes(
      {
        minutes: positiveWholeNumber,
        xp: absentIfNull(number),
        cash: absentIfNull(number),
        kinds: absentIfNull(listOf(oneOf(...everyKind))),
      },
      ({ minutes, xp = 1, cash = 1, kinds = everyKind }) =>
        turns.runWorld(({ world, now, time }) => {
          const endsAt = new Date(now + minutes * 60_000).toISOString();
          world.rewardEvents.push({ id: randomUUID(), startsAt: time, endsAt, xpMultiplier: xp, cashMultiplier: cash, kinds });
        }),
    ),
    grant: takes(grantable, (wish) => inGame(wish.google_sub, (context) => grant(context, wish))),
    log: (): readonly LoggedRequest[] => log.read(),
  };
};

export type TesterSwitches = ReturnType<typeof createTesterSwitches>;

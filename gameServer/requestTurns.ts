/** Runs the requests of the players: one at a time, each in one transaction, whole or not at all. */
import { randomUUID } from 'node:crypto';
import type { Database } from 'better-sqlite3';
import type { ReferenceQueries } from '../reference/referenceQueries.ts';
import type { AirportWithRunways } from '../rules/records/airports.ts';
import { companyChangesAsTimePasses, worldChangesAsTimePasses } from './changesAsTimePasses.ts';
import type { RandomNumberGenerator, ServerClock } from './clockAndRandomNumbers.ts';
import type { AccountEndpointContext, EndpointContext, ServerStateAndServices } from './endpointDefinition.ts';
import { type CompanyMoneyAndExperience, createEmptyGameState, idFieldByGameRecord } from './playerGameState.ts';
import { conflict } from './refusals.ts';
import { createEmptyWorldState, idFieldBySharedRecord } from './sharedWorldState.ts';
import { type Account, createAccountStore } from './store/accounts.ts';
import { createCompanyList } from './store/companies.ts';
import { withChecksum } from './store/databaseRowChecksums.ts';
import { createPersistentStateStore } from './store/persistentStateStore.ts';
import { createRecordStores } from './store/recordsOutsideGameState.ts';
import type { TokenSigner } from './transport/tokenSigner.ts';

interface TurnServices {
  readonly db: Database;
  readonly reference: ReferenceQueries;
  readonly clock: ServerClock;
  readonly chance: RandomNumberGenerator;
  readonly announce: (type: string, payload: unknown) => void;
  readonly tokens: TokenSigner;
  /** Called when a player has founded a company, and the company is on disk. */
  readonly onFounding: () => void;
}

/** Reads each airport only once: airports never change while the server runs, and every rule asks for them. */
const withKnownAirports = (reference: ReferenceQueries): ReferenceQueries => {
  const known = new Map<string, AirportWithRunways | null>();
  const getByIcao = (icao: string): AirportWithRunways | null => {
    const airport = known.get(icao) ?? reference.airports.getByIcao(icao);
    known.set(icao, airport);
    return airport;
  };
  const airports = { ...reference.airports, getByIcao };
  return Object.create(reference, { airports: { value: airports } });
};

/** The `owner` under which the database stores everything that all players share. */
const WORLD = 0;

const withoutVersion = (economy: CompanyMoneyAndExperience | undefined): string => JSON.stringify({ ...economy, version: 0 });

export const createRequestTurns = ({ db, clock, chance, announce, tokens, ...services }: TurnServices) => {
  const reference = withKnownAirports(services.reference);
  const accounts = createAccountStore(db);
  const games = createPersistentStateStore(db, idFieldByGameRecord, () => createEmptyGameState(0));
  const worlds = createPersistentStateStore(db, idFieldBySharedRecord, createEmptyWorldState);
  const recordStores = createRecordStores(db);
  const companies = createCompanyList(db);
  const enterBook = db.prepare('INSERT INTO books VALUES (?, ?, ?, ?, ?, ?, ?)');
  const forgetGame = ['books', 'shelves'].map((table) => db.prepare(`DELETE FROM ${table} WHERE owner = ?`));

  /** Runs `work` in one transaction. The events that `work` announces are sent only after the changes are on disk. */
  const inTransaction = <Answer>(owner: number, work: (announce: ServerStateAndServices['announce']) => Answer): Answer => {
    const events: [type: string, payload: unknown][] = [];
    try {
      const answer = db.transaction(() => work((type, payload) => void events.push([type, payload]))).immediate();
      for (const event of events) announce(...event);
      return answer;
    } catch (error) {
      games.forget(owner);
      worlds.forget(WORLD);
      throw error;
    }
  };

  const openWorld = (announceLater: ServerStateAndServices['announce']): ServerStateAndServices => {
    const now = clock.now();
    const context: ServerStateAndServices = {
      world: worlds.get(WORLD) ?? createEmptyWorldState(),
      reference,
      now,
      time: new Date(now).toISOString(),
      rng: chance.next,
      accounts,
      companies,
      announce: announceLater,
      tokens,
    };
    for (const pass of worldChangesAsTimePasses) pass(context);
    return context;
  };

  const openTurn = (account: Account, shared: ServerStateAndServices) => {
    const owner = account.userId;
    let booked = 0;
    const later: (() => void)[] = [];
    const context: AccountEndpointContext = {
      ...shared,
      account,
      game: games.get(owner),
      requestId: '',
      recordStore: (name) => recordStores(owner, name),
      afterReply: (change) => void later.push(change),
      book: (amount, reason, txnId = randomUUID()) => {
        if (!context.game) throw conflict('NOT_INITIALIZED');
        if (!Number.isSafeInteger(amount)) throw new Error(`NO_WHOLE_DOLLARS: ${reason}`);
        context.game.economy.balance += amount;
        booked += amount;
        enterBook.run(...withChecksum(owner, txnId, context.time, reason, amount, context.game.economy.balance));
        return txnId;
      },
      pay: (amount, reason) => {
        // Something that costs nothing is possible even for a player in debt.
        if (amount > 0 && (context.game?.economy.balance ?? 0) < amount) throw conflict('INSUFFICIENT_FUNDS');
        return context.book(-amount, reason);
      },
    };
    const before = { economy: withoutVersion(context.game?.economy), balance: context.game?.economy.balance ?? 0 };

    return {
      context,
      /**
       * Raises `version` when the economy has changed. Throws an error when a rule has changed the balance without booking it.
       */
      finish: () => {
        const { game } = context;
        if (!game) return;
        if (game.economy.balance !== before.balance + booked) throw new Error('UNBOOKED_MONEY');
        const economy = withoutVersion(game.economy);
        if (economy !== before.economy) game.economy.version += 1;
        before.economy = economy;
      },
      changeLater: () => {
        for (const change of later) change();
      },
    };
  };

  /** `rule` changes the game. `reply` then makes the answer from what `rule` returned and from the new state. */
  const run = <Given, Answer>(
    account: Account,
    rule: (context: AccountEndpointContext) => Given,
    reply: (context: AccountEndpointContext, given: Given) => Answer,
  ): Answer => {
    let isFounded = false;
    const answered = inTransaction(account.userId, (announceLater) => {
      const shared = openWorld(announceLater);
      const { context, finish, changeLater } = openTurn(account, shared);
      const accountBefore = JSON.stringify(account);
      const hadGame = context.game !== null;
      if (context.game) for (const pass of companyChangesAsTimePasses) pass({ ...context, game: context.game });
      const given = rule(context);
      finish();
      const answer = reply(context, given);
      changeLater();
      finish();
      if (hadGame && !context.game) for (const statement of forgetGame) statement.run(account.userId);
      games.set(account.userId, context.game);
      worlds.set(WORLD, shared.world);
      if (JSON.stringify(account) !== accountBefore) accounts.save(account);
      isFounded = !hadGame && context.game !== null;
      return answer;
    });
    if (isFounded) services.onFounding();
    return answered;
  };

  return {
    accounts,
    run,

    /** Changes a game without a request, for tests and switches. */
    change: <Answer>(account: Account, work: (context: EndpointContext) => Answer): Answer =>
      run(
        account,
        (context) => {
          if (!context.game) throw conflict('NOT_INITIALIZED');
          return work(context as EndpointContext);
        },
        (_, answer) => answer,
      ),

    /** Runs `work` on the data that all players share. */
    runWorld: <Answer>(work: (context: ServerStateAndServices) => Answer): Answer =>
      inTransaction(WORLD, (announceLater) => {
        const context = openWorld(announceLater);
        const answer = work(context);
        worlds.set(WORLD, context.world);
        return answer;
      }),
  };
};

export type RequestTurns = ReturnType<typeof createRequestTurns>;

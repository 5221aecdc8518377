/** For tests: a player who sends requests to the running server over HTTP, with a type for every request and reply. */
import { randomUUID } from 'node:crypto';
import type { ServerCallName, ServerReplyData, ServerRequest } from '../rules/records/server/calls.ts';
import type { ServerMaintenanceNotice, ServerReply } from '../rules/records/server/serverReply.ts';
import type { GameServer } from './startGameServer.ts';

interface Answered<Data> {
  readonly status: number;
  readonly headers: Headers;
  readonly data: Data | null;
  /** The code of a refusal, such as "LEASE_EXPIRED". Null for a success. */
  readonly refusal: string | null;
  /** What else the refusal says: a record, or a string. */
  readonly details?: unknown;
  readonly maintenance: ServerMaintenanceNotice | undefined;
}

/** Returns the code inside a message such as `{"code":"LEASE_EXPIRED"}`, or else `code` itself. */
const readRefusal = ({ code, message }: { code: string; message: string }) => {
  const details = code === 'CONFLICT' ? JSON.parse(message) : message;
  return { refusal: String(details.code ?? code), details };
};

export const createTestPlayer = (gameServer: Pick<GameServer, 'address' | 'signIn'>, googleSub = 'tester') => {
  const token = gameServer.signIn(googleSub);

  const ask = async <Name extends ServerCallName>(
    name: Name,
    request: ServerRequest<Name>,
    requestId: string = randomUUID(),
  ): Promise<Answered<ServerReplyData<Name>>> => {
    const values = new Map(Object.entries(request));
    const [method = '', pattern = ''] = name.split(' ');
    const url = new URL(
      pattern.replace(/\{(\w+)\}/g, (_, key) => String(values.get(key))),
      gameServer.address,
    );
    if (method === 'GET') for (const [key, value] of values) url.searchParams.set(key, String(value));
    const response = await fetch(url, {
      method,
      headers: { authorization: `Bearer ${token}`, 'content-type': 'application/json', 'x-request-id': requestId },
      ...(method === 'POST' && { body: JSON.stringify(request) }),
    });
    const reply = (await response.json()) as ServerReply<ServerReplyData<Name>>;
    const { status, headers } = response;
    const answered = { status, headers, maintenance: reply.maintenance };
    return reply.success
      ? { ...answered, data: reply.data, refusal: null }
      : { ...answered, data: null, ...readRefusal(reply.error) };
  };

  /** Returns the data of the reply, or throws the code of the refusal. */
  const call = async <Name extends ServerCallName>(name: Name, request: ServerRequest<Name>, requestId?: string) => {
    const { data, refusal } = await ask(name, request, requestId);
    if (!data) throw new Error(refusal ?? 'NO_DATA');
    return data;
  };

  return {
    googleSub,
    token,
    ask,
    call,
    foundCompany: (hub_icao = 'RKSI') =>
      call('POST /v1/account/new-game', {
        hub_icao,
        aircraft_local_id: 1,
        employee_local_id: 1,
        registration: 'HL1234',
        reg_country: 'KR',
      }),
  };
};

export type TestPlayer = ReturnType<typeof createTestPlayer>;

import { afterEach, expect, test, vi } from 'vitest';
import type { MainProcessClient } from '../desktop/page/mainProcessClient.ts';
import type { PageApi } from './channelDeclarations.ts';
import type { PageApis } from './pageApis.ts';
import { publishPageApis } from './publishPageApis.ts';
import type { v1API } from './v1/allV1Calls.ts';

afterEach(() => {
  vi.restoreAllMocks();
});

const publish = (sync: MainProcessClient['sync'] = () => '1.2.3') => {
  const page: PageApis = {};
  const listeners: Record<string, (...payload: unknown[]) => void> = {};
  const messages = {
    request: vi.fn(async () => 'answer'),
    sync: vi.fn(sync),
    send: vi.fn(),
    on: vi.fn((channel: string, listener: (...payload: unknown[]) => void) => {
      listeners[channel] = listener;
      return () => undefined;
    }),
  };
  publishPageApis(page, messages);
  return { page, messages, listeners };
};

test("the bridge reads the program's version only once, after it has published the objects that don't need the version", () => {
  const publishedAtRead: string[] = [];
  const page: PageApis = {};
  const sync = vi.fn(() => {
    publishedAtRead.push(...Object.keys(page));
    return '1.2.3';
  });
  publishPageApis(page, { request: vi.fn(), sync, send: vi.fn(), on: vi.fn() });

  expect(publishedAtRead.slice(0, 2)).toEqual(['httpAPI', 'aircraftAuditAPI']);
  expect(publishedAtRead.at(-1)).toBe('saveAPI');
  const afterwards = ['appAPI', 'windowAPI', 'updateAPI', 'aiMissionsAPI', 'simAPI'];
  expect(Object.keys(page)).toEqual([...publishedAtRead, ...afterwards]);
  expect(page.appAPI?.getVersion()).toBe('1.2.3');
  expect(page.appAPI?.getVersion()).toBe('1.2.3');
  expect(sync).toHaveBeenCalledExactlyOnceWith('app:get-version-sync', []);
});

test("when the program's version can't be read, the error is logged and the page still gets the objects that work without the version", () => {
  const log = vi.spyOn(console, 'error').mockReturnValue();
  const failure = new Error('WINDOW_CLOSED');
  const { page } = publish(() => {
    throw failure;
  });
  expect(log).toHaveBeenCalledExactlyOnceWith(failure);
  expect(Object.keys(page).at(-1)).toBe('saveAPI');
});

test("the page's scripts can't change or replace an object of the bridge", () => {
  const { page } = publish();
  expect(() => Object.assign(page, { saveAPI: {} })).toThrow(TypeError);
  expect(() => Object.assign(page.saveAPI ?? {}, { resetLocal: vi.fn() })).toThrow(TypeError);
});

test('each call from the page is sent on its own channel, and each callback gets only the messages of its own channel', async () => {
  const { page, messages, listeners } = publish();

  await expect(page.airportsAPI?.findRoute('EDDF', 'RKSI', 900)).resolves.toBe('answer');
  expect(messages.request).toHaveBeenLastCalledWith('airports:find-route', [{ fromIcao: 'EDDF', toIcao: 'RKSI', rangeNm: 900 }]);
  expect(page.gameStateAPI?.loadSync()).toBe('1.2.3');
  expect(messages.sync).toHaveBeenLastCalledWith('gamestate:load-sync', []);
  page.globalEventsAPI?.setLiveUsersEnabled(true);
  expect(messages.send).toHaveBeenLastCalledWith('global-events:set-live-users-enabled', [true]);

  const heard = vi.fn();
  page.simAPI?.onFlightData(heard);
  page.simAPI?.onSimConnected(heard);
  listeners['sim:flightData']?.({ type: 'flightData', data: { altitude: 100 } });
  listeners['sim:simConnected']?.({ type: 'simConnected' });
  expect(heard.mock.calls).toEqual([[{ altitude: 100 }], []]);
});

test.each<[string, (api: PageApi<typeof v1API>) => unknown, unknown[]]>([
  ['v1:settle-week', (api) => api.settleWeek(), [[]]],
  ['v1:settle-week', (api) => api.settleWeek(null), [[]]],
  ['v1:travel', (api) => api.travel('RKSI', 'RJTT'), ['RKSI', 'RJTT', null, undefined]],
  ['v1:employee-reroll-skill', (api) => api.employeeRerollSkill('uuid', undefined, 2), ['uuid', null, 2, undefined]],
  ['v1:community-hub-users', (api) => api.communityHubUsers('RKSI'), ['RKSI', 0]],
])('a call on the channel %s sends a default for each argument that the page leaves out (case %#)', (channel, ask, sent) => {
  const { page, messages } = publish();
  if (page.v1API) ask(page.v1API);
  expect(messages.request).toHaveBeenLastCalledWith(channel, sent);
});

test("if the page uses a bridge function as a click handler, the click event isn't sent to the main process", () => {
  const { page, messages } = publish();
  const button: { onClick?: (event: unknown) => unknown } = {};
  Object.assign(button, { onClick: page.appAPI?.quit });
  button.onClick?.({ type: 'click' });
  expect(messages.request).toHaveBeenLastCalledWith('app:quit', []);
});

test.each([
  [() => Promise.resolve(), true],
  [() => Promise.reject(new Error('MISSION_CHECKPOINT_REJECTED')), false],
])('the main process is told whether the page has saved the mission (case %#)', async (callback, saved) => {
  const { page, messages, listeners } = publish();
  page.appAPI?.onMissionCheckpointRequested(callback);
  expect(messages.send).not.toHaveBeenCalled();
  listeners['app:mission-checkpoint-request']?.('request-1');
  await vi.waitFor(() => expect(messages.send).toHaveBeenCalledWith('app:mission-checkpoint-complete', ['request-1', saved]));
});

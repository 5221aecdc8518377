import { expect, test } from 'vitest';
import { innerChannels, objectsAfterVersion, objectsBeforeVersion } from './objects.ts';
import type { AnyMember, ObjectTable } from './table.ts';

const areas: Record<string, string> = {
  gameStateAPI: 'gamestate',
  flightLogAPI: 'flightlog',
  aiMissionsAPI: 'ai',
  aircraftAuditAPI: 'aircraft-audit',
  recruitmentShareAPI: 'recruitment-share',
  globalEventsAPI: 'global-events',
};

const channelsOfTheirOwn: Record<string, string> = {
  'gameStateAPI.newGame': 'gamestate:new-game-sync',
  'gameStateAPI.writeProgressSync': 'gamestate:progress-write-sync',
  'marketAPI.onDeliveryCompleted': 'delivery:completed',
  'marketAPI.onTransitCompleted': 'transit:completed',
  'httpAPI.get': 'http-get',
  'diagnosticsAPI.exportFile': 'diagnostics:export',
  'externalLinksAPI.openExternal': 'shell:open-external',
  'appAPI.retryMaintenanceSettlement': 'app:maintenance-retry',
  'appAPI.getMaintenanceState': 'app:maintenance-state',
  'globalEventsAPI.onGlobalEvent': 'global-events:event',
  'authAPI.checkNickname': 'worker:post-json',
  'authAPI.setNickname': 'worker:post-json',
  'authAPI.setCompanyName': 'worker:post-json',
  'leaderboardAPI.submit': 'worker:post-json',
  'leaderboardAPI.get': 'worker:get-json',
  'v1API.getMovementProjection': 'v1:movement-projection',
  'v1API.getMovementProjectionAsync': 'v1:movement-projection-read',
  'v1API.onMovementProjection': 'v1:movement-projected',
  'v1API.applyLocalAircraftIntent': 'v1:aircraft-local-intent',
  'v1API.acknowledgeMissionCrash': 'v1:mission-crash-ack',
  'v1API.getServerAvailability': 'v1:server-availability',
  'v1API.getPendingSettlementCount': 'v1:pending-settlements-count',
  'v1API.onPendingSettlementCount': 'v1:pending-settlements-count',
  'simAPI.onBridgeConnected': 'sim:bridge:connected',
  'simAPI.onBridgeDisconnected': 'sim:bridge:disconnected',
};

const kebab = (camel: string) => camel.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`).replace(/^-/, '');

const expectedChannel = (object: string, member: string, kind: AnyMember['kind']): string => {
  const area = areas[object] ?? object.replace(/API$/, '');
  const news = member.replace(/^on/, '');
  // The simulator's pushes keep the backend's own words.
  const ofBackend = object === 'simAPI' && kind === 'push';
  const action = ofBackend ? news.charAt(0).toLowerCase() + news.slice(1) : kebab(kind === 'push' ? news : member);
  return channelsOfTheirOwn[`${object}.${member}`] ?? `${area}:${action}`;
};

const tables: Record<string, ObjectTable> = { ...objectsBeforeVersion, ...objectsAfterVersion };

test('a channel is named for its object and member', () => {
  const others = Object.entries(tables).flatMap(([object, table]) =>
    Object.entries(table).flatMap(([member, entry]) =>
      entry.kind === 'local' || entry.channel === expectedChannel(object, member, entry.kind)
        ? []
        : [`${object}.${member}: ${entry.channel}`],
    ),
  );
  expect(others).toEqual([]);
});

test('members that share a channel share one contract, since one handler answers them all', () => {
  const called = [...Object.values(tables), innerChannels]
    .flatMap((table) => Object.values(table))
    .filter((member) => 'takes' in member);
  const first = new Map(called.toReversed().map((member) => [member.channel, member]));
  // Two contracts can look the same and still differ in their types, so it must be the same one.
  const others = called.filter(
    ({ channel, kind, takes }) => kind !== first.get(channel)?.kind || takes !== first.get(channel)?.takes,
  );
  expect(others.map(({ channel }) => channel)).toEqual([]);
});

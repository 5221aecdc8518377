/** Makes the bridge objects out of their tables. They check nothing: the handlers do. */
import type { PageMessages } from '../desktop/page/messages.ts';
import { innerChannels, objectsAfterVersion, objectsBeforeVersion } from './objects.ts';
import type { AnyMember, ObjectTable } from './table.ts';

/** Puts the objects on the page, in their order. The first failure stops the rest; what stands by then stays. */
export const publishBridgeObjects = (page: object, messages: PageMessages): void => {
  const publish = (tables: Readonly<Record<string, ObjectTable>>, version: string) => {
    for (const [name, table] of Object.entries(tables)) {
      Object.defineProperty(page, name, { value: buildObject(table, messages, version), enumerable: true });
    }
  };
  try {
    publish(objectsBeforeVersion, '');
    publish(objectsAfterVersion, messages.sync(innerChannels.getVersion.channel, []) as string);
  } catch (error) {
    console.error(error);
  }
};

const buildObject = (table: ObjectTable, messages: PageMessages, version: string): object =>
  Object.freeze(
    Object.fromEntries(Object.entries(table).map(([name, member]) => [name, buildMember(member, messages, version)])),
  );

type Values = unknown[];

const buildMember = (member: AnyMember, messages: PageMessages, version: string): unknown => {
  if (member.kind === 'local') return member.build(messages, version);
  const { channel } = member;
  if (member.kind === 'push') {
    const unpack = member.unpack as ((...wire: Values) => Values) | undefined;
    return (callback: (...payload: Values) => void) =>
      messages.on(channel, (...wire) => callback(...(unpack ? unpack(...wire) : wire)));
  }
  const pack = member.pack as ((...args: Values) => Values) | undefined;
  const send = { request: messages.request, sync: messages.sync, oneWay: messages.send }[member.kind];
  // A member used as an event handler gets the event, which must not travel.
  const { length } = member.takes.checks;
  return (...args: Values) => send(channel, (pack ? pack(...args) : args).slice(0, length));
};

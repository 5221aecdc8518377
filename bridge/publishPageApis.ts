/** Builds the objects with which the page calls the main process. They don't check their arguments: the main process does. */
import type { MainProcessClient } from '../desktop/page/mainProcessClient.ts';
import type { ApiMember, ApiTable } from './channelDeclarations.ts';
import { channelsHiddenFromPage, pageApisPublishedFirst, pageApisPublishedLast } from './pageApis.ts';

/** Publishes the objects in the order of their list. If publishing one of them fails, the page has only the objects before it. */
export const publishPageApis = (page: object, messages: MainProcessClient): void => {
  const publish = (tables: Readonly<Record<string, ApiTable>>, version: string) => {
    for (const [name, table] of Object.entries(tables)) {
      Object.defineProperty(page, name, { value: buildObject(table, messages, version), enumerable: true });
    }
  };
  try {
    publish(pageApisPublishedFirst, '');
    publish(pageApisPublishedLast, messages.sync(channelsHiddenFromPage.getVersion.channel, []) as string);
  } catch (error) {
    console.error(error);
  }
};

const buildObject = (table: ApiTable, messages: MainProcessClient, version: string): object =>
  Object.freeze(
    Object.fromEntries(Object.entries(table).map(([name, member]) => [name, buildMember(member, messages, version)])),
  );

type Values = unknown[];

const buildMember = (member: ApiMember, messages: MainProcessClient, version: string): unknown => {
  if (member.kind === 'local') return member.build(messages, version);
  const { channel } = member;
  if (member.kind === 'push') {
    const unpack = member.unpack as ((...wire: Values) => Values) | undefined;
    return (callback: (...payload: Values) => void) =>
      messages.on(channel, (...wire) => callback(...(unpack ? unpack(...wire) : wire)));
  }
  const pack = member.pack as ((...args: Values) => Values) | undefined;
  const send = { request: messages.request, sync: messages.sync, oneWay: messages.send }[member.kind];
  // Leaves out surplus arguments. For example, a function that the page uses as a click handler is called with the click event,
  // which must not be sent.
  const { length } = member.takes.checks;
  return (...args: Values) => send(channel, (pack ? pack(...args) : args).slice(0, length));
};

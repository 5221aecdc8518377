/**
 * The objects that the page finds on its global scope, in the order in which they are published. The
 * first failure stops the rest.
 */
import type { HandlersOf, ObjectTable, PageObject, PushesOf } from './table.ts';

/** Published before the program's version is read. */
export const objectsBeforeVersion = {} as const;

export const objectsAfterVersion = {} as const;

/** Channels that no published member names: the bridge itself speaks over them. */
export const innerChannels = {} as const;

type Tables = typeof objectsBeforeVersion & typeof objectsAfterVersion & { innerChannels: typeof innerChannels };
type Merged<U> = (U extends unknown ? (one: U) => void : never) extends (all: infer All) => void ? All : never;

/** One handler for each channel that the page can call. */
export type Handlers = Merged<
  { [K in keyof Tables]: Tables[K] extends ObjectTable ? HandlersOf<Tables[K]> : never }[keyof Tables]
>;
/** What the main process sends on each push channel. */
export type Pushes = Merged<{ [K in keyof Tables]: Tables[K] extends ObjectTable ? PushesOf<Tables[K]> : never }[keyof Tables]>;

type Published = typeof objectsBeforeVersion & typeof objectsAfterVersion;
export type BridgeObjects = {
  readonly [K in keyof Published]?: Published[K] extends ObjectTable ? PageObject<Published[K]> : never;
};

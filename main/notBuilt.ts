/** The channels whose handlers are still to come. To build one, delete its name here and add the function. */
import type { Handlers } from '../bridge/objects.ts';

export const notBuiltChannels = ['v1:import-economy', 'v1:import-state'] as const satisfies readonly (keyof Handlers)[];

type NotBuiltChannel = (typeof notBuiltChannels)[number];

export const createNotBuiltHandlers = (): Pick<Handlers, NotBuiltChannel> => {
  const refuse = (): never => {
    throw new Error('NOT_BUILT');
  };
  return Object.fromEntries(notBuiltChannels.map((channel) => [channel, refuse])) as Record<NotBuiltChannel, () => never>;
};

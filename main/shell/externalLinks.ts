import type { Handlers } from '../../bridge/objects.ts';
import type { Desktop } from '../../desktop/desktop.ts';
import { httpGetText } from './httpGetText.ts';
import type { ResolveAddress } from './outsideAddresses.ts';

export const createLinkHandlers = (desktop: Pick<Desktop, 'openExternal'>, route: ResolveAddress) =>
  ({
    'shell:open-external': async (url) => desktop.openExternal(webAddress(url)),
    'http-get': async (url) => httpGetText(route(url).address),
  }) satisfies Pick<Handlers, 'shell:open-external' | 'http-get'>;

/** Throws when the address is no web address. A "file:" address, for example, could start a program on the player's computer. */
const webAddress = (address: string): string => {
  const { protocol, href } = new URL(address);
  if (protocol !== 'http:' && protocol !== 'https:') throw new Error('NOT_A_WEB_ADDRESS');
  return href;
};

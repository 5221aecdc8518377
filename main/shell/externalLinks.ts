import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { Desktop } from '../../desktop/desktop.ts';
import { httpGetText } from './httpGetText.ts';
import type { ResolveAddress } from './webServiceAddresses.ts';

export const createExternalLinkHandlers = (desktop: Pick<Desktop, 'openExternal'>, resolveAddress: ResolveAddress) =>
  ({
    'shell:open-external': async (url) => desktop.openExternal(webAddress(url)),
    'http-get': async (url) => httpGetText(resolveAddress(url).address),
  }) satisfies Pick<PageCallHandlers, 'shell:open-external' | 'http-get'>;

/** Throws when the address is no web address. A "file:" address, for example, could start a program on the player's computer. */
const webAddress = (address: string): string => {
  const { protocol, href } = new URL(address);
  if (protocol !== 'http:' && protocol !== 'https:') throw new Error('NOT_A_WEB_ADDRESS');
  return href;
};

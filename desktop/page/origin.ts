/**
 * The page's address, no matter which port serves it. It must never change, since the browser keeps the page's storage under it.
 */
export const pageOrigin = 'http://app.wingloom.localhost';

/** Redirects to `pageOrigin`. A window that opens this address is titled "wingloom" until the page sets its own title. */
export const pageAddressShownAsTitle = 'http://wingloom/';

/** Where the page lives, whatever port serves it. Never changed: the window's storage hangs on it. */
export const pageOrigin = 'http://app.wingloom.localhost';

/** Leads there. The browser calls a window that opens it after it, until the page tells its title. */
export const frontDoor = 'http://wingloom/';

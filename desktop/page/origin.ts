/** Where the page lives, whatever port serves it. Never changed: the window's storage hangs on it. */
export const pageOrigin = 'http://app.wingloom.localhost';

interface RequestHeaders {
  readonly host?: string | undefined;
  readonly origin?: string | undefined;
}

/** For servers on this machine. Web pages from elsewhere reach them too, but they can't hide where they come from. */
export const isOwnRequest = ({ host = '', origin }: RequestHeaders): boolean =>
  /^(127\.0\.0\.1|localhost):\d+$/.test(host) && (origin === undefined || origin === `http://${host}`);

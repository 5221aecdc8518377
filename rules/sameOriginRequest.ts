interface RequestHeaders {
  readonly host?: string | undefined;
  readonly origin?: string | undefined;
}

/**
 * Returns false for a request with which a web page from elsewhere could change something on this computer. Browsers name the
 * page's origin in each POST and each WebSocket request.
 */
export const isSameOriginRequest = ({ host = '', origin }: RequestHeaders): boolean =>
  /^(127\.0\.0\.1|localhost):\d+$/.test(host) && (origin === undefined || origin === `http://${host}`);

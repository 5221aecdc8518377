/** Returns a string from the shipped catalogues, which store some strings as bytes. */
export const decodeSqlText = (raw: unknown): string => {
  if (typeof raw === 'string') return raw;
  if (!(raw instanceof Uint8Array)) return '';
  try {
    return new TextDecoder('utf-8', { fatal: true, ignoreBOM: true }).decode(raw);
  } catch {
    // The bytes of older catalogues are in Latin-1 instead of UTF-8.
    return Buffer.from(raw).toString('latin1');
  }
};

/** Text of the shipped catalogues as a player reads it, however it was stored. */
export const decodeSqlText = (raw: unknown): string => {
  if (typeof raw === 'string') return raw;
  if (!(raw instanceof Uint8Array)) return '';
  try {
    return new TextDecoder('utf-8', { fatal: true, ignoreBOM: true }).decode(raw);
  } catch {
    // Older catalogues hold Latin-1.
    return Buffer.from(raw).toString('latin1');
  }
};

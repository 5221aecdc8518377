import type { CSSProperties } from 'react';

/** The colour that a style sheet mixes its own ones from. */
export const tint = (color: string): CSSProperties => ({ '--tint': color }) as CSSProperties;

import type { CSSProperties } from 'react';

/** Passes a colour to the style sheet, which mixes other colours from it. */
export const toTintStyle = (color: string): CSSProperties => ({ '--tint': color }) as CSSProperties;

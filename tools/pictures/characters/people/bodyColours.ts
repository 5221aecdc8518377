/** Tones of skin, eyes and hair. */
export const skin = {
  pale: '#f9dccb',
  fair: '#f5ceb4',
  warm: '#efc09c',
  olive: '#dfae88',
  tan: '#cd9669',
  brown: '#ad7650',
  deep: '#875639',
  dark: '#643f2d',
} as const;

export const eyes = {
  blue: '#4f86b0',
  ice: '#84aecb',
  grey: '#7c8a9c',
  green: '#5f8f55',
  sea: '#4a938c',
  hazel: '#8c7038',
  amber: '#b5782e',
  brown: '#6e4426',
  dark: '#472a1e',
  violet: '#7d68a6',
} as const;

export const hair = {
  black: '#2a2331',
  ebony: '#33282e',
  umber: '#4b3029',
  brown: '#6c4330',
  chestnut: '#874c31',
  auburn: '#943f29',
  copper: '#bb5a2f',
  ginger: '#cf7d43',
  honey: '#b98a4c',
  blond: '#dcb678',
  flaxen: '#ead0a0',
  silver: '#c9c8d6',
  grey: '#9c9aa6',
  midnight: '#3f4b7d',
  lilac: '#a292bd',
  rose: '#b8616f',
} as const;

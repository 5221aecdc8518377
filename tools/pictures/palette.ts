/** The colours that all pictures of the game share. They suit an airfield at dusk. */
export const palette = {
  // Night and shadow. Nothing is ever plain black.
  ink: '#141a2e',
  night: '#222b4a',
  dusk: '#3d4a75',
  haze: '#7483ad',
  mist: '#b9c3dc',
  cloud: '#e9ebf3',
  // Low sun and lamps.
  cream: '#fff3df',
  glow: '#ffd9a0',
  amber: '#f4a950',
  coral: '#e8785a',
  rose: '#b9567a',
  plum: '#5d3a6b',
  // Clothes, paint, wood and metal.
  navy: '#26345c',
  teal: '#2f7f86',
  mint: '#8fc9b9',
  moss: '#5c7a58',
  sand: '#d9bd94',
  wood: '#9c6b48',
  walnut: '#5b3d33',
  steel: '#8a94a8',
  signal: '#e2543f',
} as const;

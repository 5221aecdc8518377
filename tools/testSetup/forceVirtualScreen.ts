/** Hides the display, so that the game's window gets a large virtual screen. On a smaller one, clicks would miss buttons. */
for (const name of ['DISPLAY', 'WAYLAND_DISPLAY']) process.env[name] = '';

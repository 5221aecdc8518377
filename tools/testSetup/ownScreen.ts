/** Without a display the game's window has a large screen of its own. On a smaller one a script's clicks would miss. */
for (const name of ['DISPLAY', 'WAYLAND_DISPLAY']) process.env[name] = '';

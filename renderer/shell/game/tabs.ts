/** The screens of the running game. */
export type AppTab = 'main' | 'myinfo' | 'company' | 'hangar' | 'staff' | 'map' | 'market' | 'shop' | 'leaderboard' | 'mission';

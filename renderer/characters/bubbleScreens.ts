/** The screens on which a character speaks, and what his bubble finds there. */

interface CharacterBubbleScreen {
  /** What holds the portrait. Positioned, so that the portrait's place in it can be read. */
  readonly frame: string;
  readonly bubble: string;
  /** Its left edge ends the free part of the screen. */
  readonly panel: string;
  /** The whole width is free, but for the obstacles. */
  readonly full: boolean;
  /** A still picture stands in the middle of its box, as videos do everywhere. */
  readonly centerPng: boolean;
}

const besidePanel = { full: false, centerPng: false };

export const CHARACTER_BUBBLE_SCREENS = {
  main: { frame: '.captain-figure', bubble: '.captain-bubble', panel: '[data-panel="dashboard"]', full: true, centerPng: true },
  hangar: { frame: '.mechanic', bubble: '.hangar-bubble', panel: '.hangar-panel', ...besidePanel },
  market: { frame: '.dealer', bubble: '.market-bubble', panel: '.market-panel', ...besidePanel },
  shop: { frame: '.shopkeeper', bubble: '.shop-bubble', panel: '.shop-panel', ...besidePanel },
  mission: { frame: '.dispatcher', bubble: '.mission-bubble', panel: '.mission-panel', ...besidePanel },
  company: { frame: '.hr-officer', bubble: '.company-bubble', panel: '.company-right', ...besidePanel },
  leaderboard: { frame: '.hr-officer', bubble: '.company-bubble', panel: '.leaderboard-panel', ...besidePanel },
  staff: { frame: '.hr-officer', bubble: '.company-bubble', panel: '.staff-panel', ...besidePanel },
} as const satisfies Record<string, CharacterBubbleScreen>;

export type CharacterBubbleScreenKey = keyof typeof CHARACTER_BUBBLE_SCREENS;

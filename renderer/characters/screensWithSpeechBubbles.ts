/** The screens on which a character speaks, with the selectors that place the speech bubble there. */

interface CharacterBubbleScreen {
  /**
   * The selector of the element around the portrait. It needs a CSS `position`, so that the portrait's offset in it can be read.
   */
  readonly frame: string;
  readonly bubble: string;
  /** The selector of the panel whose left edge ends the free part of the screen. */
  readonly panel: string;
  /** Whether the bubble can use the whole width of the screen, except where panels are. */
  readonly full: boolean;
  /** Whether a still picture is centred in its box, as videos always are. */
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

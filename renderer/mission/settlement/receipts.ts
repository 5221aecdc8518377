/** Flights of hired crews that have ended: the player confirms each, oldest first. */
import { create } from 'zustand';
import type { CompletedAiMission } from '../../../rules/records/autonomous.ts';
import type { ItemDefinition } from '../../../rules/records/items.ts';

/** With the items that were found, when the flight ended while the game ran. */
export type Receipt = CompletedAiMission & { readonly droppedDefs?: readonly ItemDefinition[] };

export const useReceipts = create<{ readonly queue: readonly Receipt[] }>(() => ({ queue: [] }));

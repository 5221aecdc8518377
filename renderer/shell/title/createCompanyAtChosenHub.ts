/** Founds the company at its first hub: first in the save, then on the server, which receives the save's contents. */
import { generateRegistration, RegistrationError } from '../../../rules/fleet/registration.ts';
import type { Airport } from '../../../rules/records/airports.ts';
import { settle } from '../../state/settle.ts';
import { getLang } from '../../texts/language.ts';
import type { TextKey } from '../../texts/texts.ts';
import { deleteGameRefusedByServer, enterNewGame, hasOpenNewGameRequest, sendNewGameUnlessUnderWay } from './enterGame.ts';
import { useTitleScreenStore } from './useTitleScreenStore.ts';

const starterAircraft = 'SP002';

/**
 * Founds the company at this hub. Returns the reason for a failure. Returns null after a success, and while an earlier click is
 * still being handled.
 */
export const handleYes = async (hub: Pick<Airport, 'icao' | 'iso_country'>): Promise<TextKey | null> => {
  let failure: TextKey | null = null;
  await sendNewGameUnlessUnderWay(async () => {
    try {
      if (!(await createCompany(hub))) failure = 'ss_founding_failed';
    } catch (error) {
      console.error('[handleYes] outer', error);
      failure = error instanceof RegistrationError ? 'ss_hub_no_register' : 'ss_founding_failed';
    }
  });
  return failure;
};

const createCompany = async ({ icao, iso_country }: Pick<Airport, 'icao' | 'iso_country'>): Promise<boolean> => {
  const { gameStateAPI, v1API } = window;
  // The names are read now, because an update screen might replace the title screen meanwhile, which would clear them.
  const { companyName, playerName } = useTitleScreenStore.getState();
  let hubIcao = icao;
  if (await hasOpenNewGameRequest()) {
    // If an earlier request is still unanswered, the same request is sent again, with the hub that the player chose at that time.
    const [first] = await gameStateAPI.getHubs();
    if (!first?.icao) throw new Error('PENDING_NEW_GAME_STARTER_MISSING');
    hubIcao = first.icao;
  } else {
    const catalogueAircraft = await window.aircraftAPI.getById(starterAircraft);
    // This throws for a country without registration rules, before anything is written.
    const registration = generateRegistration(iso_country, catalogueAircraft ?? undefined, new Set(), { rng: Math.random });
    const created = gameStateAPI.newGame({ hubIcao });
    if (!created.ok) {
      console.error('[handleYes] newGame failed', created.error);
      return false;
    }
    await registerStarter(registration, iso_country);
  }

  const isAccepted = await settle(v1API.accountNewGame(), {
    done: () => true,
    refused: async (refusal) => {
      console.error('[handleYes] authoritative newGame refused', refusal);
      await deleteGameRefusedByServer(refusal);
      return false;
    },
    // If the server hasn't answered, the new game isn't lost. The title menu finishes it before it starts any other game.
    unanswered: (failure) => {
      console.error('[handleYes] authoritative newGame unanswered', failure);
      return false;
    },
  });
  if (!isAccepted) return false;
  const names = { company_name: companyName.trim(), player_name: playerName.trim() };
  // The server has founded the company, so the player enters it even if the next two calls fail.
  await gameStateAPI.setHub(hubIcao).catch((error) => console.error('[handleYes] setHub failed', error));
  await gameStateAPI
    .saveUser({ current_airport_icao: hubIcao, language: getLang(), ...names })
    .catch((error) => console.error('[handleYes] saveUser failed', error));
  await enterNewGame();
  return true;
};

const registerStarter = async (registration: string, reg_country: string): Promise<void> => {
  try {
    const [starter] = await window.gameStateAPI.getAircraft();
    const reg_date = new Date().toISOString().slice(0, 10);
    if (starter) await window.gameStateAPI.upsertAircraft({ id: starter.id, registration, reg_country, reg_date });
  } catch (error) {
    console.error('[handleYes] starter registration failed', error);
  }
};

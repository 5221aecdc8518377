/** Founds the company at its first hub: first in the save, then on the server, which receives the save's contents. */
import { generateRegistration, RegistrationError } from '../../../rules/fleet/registration.ts';
import type { Airport } from '../../../rules/records/airports.ts';
import { settle } from '../../state/settle.ts';
import { getLang } from '../../texts/language.ts';
import type { TextKey } from '../../texts/texts.ts';
import { explainFailure, throwFailure } from '../explainFailure.ts';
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
      await createCompany(hub);
    } catch (error) {
      console.error('[handleYes]', error);
      failure = error instanceof RegistrationError ? 'ss_hub_no_register' : explainFailure(error, 'ss_founding_failed');
    }
  });
  return failure;
};

const createCompany = async ({ icao, iso_country }: Pick<Airport, 'icao' | 'iso_country'>): Promise<void> => {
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
    if (!created.ok) throw new Error(created.error);
    await registerStarter(registration, iso_country);
  }

  await settle<unknown, void>(v1API.accountNewGame(), {
    done: () => undefined,
    refused: async (refusal) => {
      await deleteGameRefusedByServer(refusal);
      throwFailure(refusal);
    },
    // If the server hasn't answered, the new game isn't lost. The title menu finishes it before it starts any other game.
    unanswered: throwFailure,
  });
  const names = { company_name: companyName.trim(), player_name: playerName.trim() };
  // The server has founded the company, so the player enters it even if the next two calls fail.
  await gameStateAPI.setHub(hubIcao).catch((error) => console.error('[handleYes] setHub failed', error));
  await gameStateAPI
    .saveUser({ current_airport_icao: hubIcao, language: getLang(), ...names })
    .catch((error) => console.error('[handleYes] saveUser failed', error));
  await enterNewGame();
};

const registerStarter = async (registration: string, reg_country: string): Promise<void> => {
  const [starter] = await window.gameStateAPI.getAircraft();
  const reg_date = new Date().toISOString().slice(0, 10);
  if (starter) await window.gameStateAPI.upsertAircraft({ id: starter.id, registration, reg_country, reg_date });
};

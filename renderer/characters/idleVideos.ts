/** The videos of the characters who move while they wait. */

// The names of the videos follow no rule, so each one is listed.
const videos = {
  pilots: {
    p_asuka: 'p_asuka_idle',
    p_ember: 'p_ember_idle',
    p_lumia: 'p_lumia_idle',
    p_lune: 'lune_idle',
    p_zara: 'zara_idle',
    p_elin: 'elin_idle',
    p_reia: 'reia_idle',
    p_suyeon: 'suyeon_idle',
    p_Nathalia: 'natalia_idle',
    p_faye: 'faye_idle',
  },
  hr: {
    h_seraphim: 'h_seraphim_idle',
    h_czerney: 'czerney_idle',
    h_elycien: 'elycien_idle',
    h_lotte: 'lotte_idle',
    h_yvette: 'yvette_idle',
  },
  mechanics: {
    m_lyse: 'lyse_idle',
    m_aira: 'm_aira_idle',
    m_hana: 'm_hana_idle',
    m_mei: 'm_mei_idle',
    m_tina: 'm_tina_idle',
  },
  dispatchers: {
    d_hitomi: 'd_hitomi_idle',
    d_haze: 'd_haze_idle',
    d_roux: 'roux_idle',
    d_sieun: 'sieun_idle',
  },
} as const;

/** The paths of the videos, by the path of the character's picture. Upper and lower case matter. */
export const IDLE_VIDEO_BY_PNG: ReadonlyMap<string, string> = new Map(
  Object.entries(videos).flatMap(([folder, names]) =>
    Object.entries(names).map(([picture, video]) => {
      const path = `/images/CHARACTERS/${folder}`;
      return [`${path}/${picture}.png`, `${path}/${video}.webm`] as const;
    }),
  ),
);

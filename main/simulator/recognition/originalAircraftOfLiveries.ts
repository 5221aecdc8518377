/**
 * The folders of well-known add-on aircraft, and which aircraft of the catalogue is in each. Liveries report titles of their own,
 * but are based on an aircraft in one of these folders.
 */

export interface AircraftOriginRule {
  readonly id: string;
  /** The path of an `aircraft.cfg`, or of a folder with several variants (presets) of an aircraft, as `vfsPath` returns it. */
  readonly originVfs: string;
  readonly aircraftId: string;
  /** The rule also holds if no installed add-on has the file, since the simulator loads some aircraft over the internet. */
  readonly allowMissingOriginal?: true;
  /** The rule holds for every variant (preset) in the folder that has no rule of its own. */
  readonly presetFamily?: true;
}

const airplanes = 'simobjects/airplanes';

const container = (id: string, folder: string, aircraftId: string): AircraftOriginRule => ({
  id,
  aircraftId,
  originVfs: `${airplanes}/${folder}/aircraft.cfg`,
});
const preset = (id: string, family: string, folder: string, aircraftId: string): AircraftOriginRule =>
  container(id, `${family}/${folder}/config`, aircraftId);

const kodiakFamily = 'sws_kodiak_100/presets/sws';
const kodiaks = (cabin: 'passenger' | 'cargo' | 'combi', folder: string, aircraftId: string): readonly AircraftOriginRule[] =>
  ['normal_cp', 'normal_nocp', 'tundra_cp', 'tundra_nocp', 'amphibian'].map((gear, place) =>
    preset(`kodiak-${cabin}-origin-${place + 1}`, kodiakFamily, `sws_kodiak_${folder}_${gear}`, aircraftId),
  );

export const AIRCRAFT_ORIGIN_RULES: readonly AircraftOriginRule[] = [
  container('inibuilds-a300-600rf-ge', 'inibuilds-aircraft-a306f', 'AL018'),
  ...(
    [
      ['pmdg-737-800-pax-bw-hd', 'pmdg 737-800 bw hd'],
      ['pmdg-737-800-pax-bw-sc', 'pmdg 737-800 bw sc'],
      ['pmdg-737-800-pax-bw-tc', 'pmdg 737-800 bw tc'],
      ['pmdg-737-800-pax-ssw-hd', 'pmdg 737-800 ssw hd'],
      ['pmdg-737-800-pax-ssw-sc', 'pmdg 737-800 ssw sc'],
      ['pmdg-737-800-pax-ssw-tc', 'pmdg 737-800 ssw tc'],
      ['pmdg-737-800bcf-bw', 'pmdg 737-800bcf bw'],
      ['pmdg-737-800bcf-ssw', 'pmdg 737-800bcf ssw'],
      ['pmdg-737-800bdsf-bw', 'pmdg 737-800bdsf bw'],
      ['pmdg-737-800bdsf-ssw', 'pmdg 737-800bdsf ssw'],
      ['pmdg-737-800-bb2-bw', 'pmdg 737-bbj2 bw'],
      ['pmdg-737-800-bbj2-ssw', 'pmdg 737-bbj2 ssw'],
    ] as const
  ).map(([id, folder]) => preset(id, 'pmdg 737-800/presets/pmdg', folder, 'AL022')),
  ...['ifly-737-max8', 'ifly-737-max8-166seats', 'ifly-737-max8-189seats', 'ifly-737-max8200'].map((id) => ({
    ...container(id, id.replace('ifly-', 'ifly '), 'AL011'),
    allowMissingOriginal: true as const,
  })),
  container('al024-origin-1', 'aerosoft_crj_550', 'AL024'),
  container('al025-origin-1', 'aerosoft_crj_700', 'AL025'),
  container('al026-origin-1', 'aerosoft_crj_900', 'AL026'),
  container('al027-origin-1', 'aerosoft_crj_1000', 'AL027'),
  ...['ge', 'pw', 'rr'].map((engine, place) =>
    preset(`al030-origin-${place + 1}`, 'pmdg 777-200er/presets/pmdg', `pmdg 777-200er ${engine}`, 'AL030'),
  ),
  container('al031-origin-1', 'pmdg 777f', 'AL031'),
  { id: 'kodiak-preset-family', originVfs: `${airplanes}/${kodiakFamily}`, aircraftId: 'TP013', presetFamily: true },
  ...kodiaks('passenger', 'commuter', 'TP013'),
  ...kodiaks('cargo', 'cargo', 'TP014'),
  ...kodiaks('combi', 'combi', 'TP013'),
];

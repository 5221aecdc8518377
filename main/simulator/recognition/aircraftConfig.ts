/** Reads the configuration files of the simulator's aircraft: of them, what tells which aircraft they describe. */
import path from 'node:path';

/** Sections and keys are in lower case. */
export type AircraftConfig = Readonly<Record<string, Readonly<Record<string, string>>>>;

/** Two spellings of a place in the simulator's file system become one. */
export const vfsPath = (text: string): string => path.posix.normalize(text.replaceAll('\\', '/')).toLowerCase();

const keptSection = /^(general|selection|inherit|variation|livery|tags|fltsim.*|sim_attachment\..*)$/;
const keptKey =
  /^(title|name|base_container|base|attachment_root|required_tags|atc_type|atc_model|icao_type_designator|icao_model|icao_manufacturer|tag\.\d+)$/;

/** Without the comment behind it; a semicolon within quotes begins none. */
const readValue = (text: string): string => {
  const value = (/^(?:"[^"]*"?|[^";])*/.exec(text)?.[0] ?? '').trim();
  return value.length > 1 && value.startsWith('"') && value.endsWith('"') ? value.slice(1, -1).trim() : value;
};

export const parseAircraftConfig = (text: string): AircraftConfig => {
  const config: Record<string, Record<string, string>> = {};
  let section = '';
  for (const line of text.split('\n').map((raw) => raw.trim())) {
    if (!line || line.startsWith(';') || line.startsWith('#')) continue;
    const header = /^\[([^\]]+)\]/.exec(line)?.[1];
    if (header !== undefined) {
      section = header.trim().toLowerCase();
      continue;
    }
    const [name = '', ...rest] = line.split('=');
    const key = name.trim().toLowerCase();
    if (rest.length === 0 || !keptSection.test(section) || !keptKey.test(key)) continue;
    // Written in place: copying the section for each line would take minutes over a file with thousands of them.
    const kept = config[section] ?? {};
    kept[key] = readValue(rest.join('=').trim());
    config[section] = kept;
  }
  return config;
};

/** The names by which the simulator reports the aircraft of a file. */
export const titlesOf = (config: AircraftConfig): readonly string[] =>
  Object.entries(config).flatMap(([section, { title }]) => (section.startsWith('fltsim') && title ? title : []));

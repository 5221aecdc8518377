/** Parses the configuration files in which the simulator's aircraft are described. */
import path from 'node:path';

/** The values of a configuration file by section and key, both in lower case. */
export type AircraftConfig = Readonly<Record<string, Readonly<Record<string, string>>>>;

/** Returns a path in the simulator's file system in lower case and with `/`, so that all its spellings become equal. */
export const vfsPath = (text: string): string => path.posix.normalize(text.replaceAll('\\', '/')).toLowerCase();

const keptSection = /^(general|selection|inherit|variation|livery|tags|fltsim.*|sim_attachment\..*)$/;
const keptKey =
  /^(title|name|base_container|base|attachment_root|required_tags|atc_type|atc_model|icao_type_designator|icao_model|icao_manufacturer|tag\.\d+)$/;

/** Returns the value without its quotes, and without the comment after it. A semicolon within quotes begins no comment. */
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
    // The section is changed in place: copying it for each line would take minutes for a file with thousands of lines.
    const kept = config[section] ?? {};
    kept[key] = readValue(rest.join('=').trim());
    config[section] = kept;
  }
  return config;
};

/** Returns the titles of all aircraft in the file. The simulator names a loaded aircraft by its title. */
export const listAircraftTitles = (config: AircraftConfig): readonly string[] =>
  Object.entries(config).flatMap(([section, { title }]) => (section.startsWith('fltsim') && title ? title : []));

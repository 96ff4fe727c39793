/*
 * Translates between a stored option and the form of a section. On the way in, `valuesOf` layers
 * the stored JSON over the defaults, and these over the values of a new record; on the way out,
 * `optionWith` lays the changes over the stored JSON again. Both go through `storedIn`, so a list
 * is wrapped under the same name that is later unwrapped.
 */
import { type ConfigOption, configOption } from '../../../domain/admin/config/config-option.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { KindEntry } from '../forms/form-declaration.ts';
import type { Values } from '../forms/form-field.ts';
import { merged } from '../forms/merged.ts';
import { asNewRecord } from '../forms/new-record.ts';
import type { SectionLook, SettingsDeclaration } from './settings.ts';

export interface SettingsSection extends SectionLook {
  readonly title: string;
  readonly fields: Readonly<Record<string, KindEntry>>;
}

/**
 * Sections appear in the order in which their first fields are declared. Fields without a section
 * share the title ''. With a in 'X', b in 'Y' and c in 'X', the result is X with a and c, then Y
 * with b.
 */
export const sectionsOf = ({ fields, sections }: SettingsDeclaration): SettingsSection[] =>
  [...Map.groupBy(Object.entries(fields as SettingsSection['fields']), ([, { section }]) => section ?? '')].map(
    ([title, entries]) => ({
      ...sections?.[title],
      title,
      fields: Object.fromEntries(entries.map(([name, entry]) => [name, { ...entry, section: undefined }])),
    }),
  );

/** The keys of the texts by which a section is found. */
export const labelsOf = ({ title, fields }: SettingsSection): string[] => [
  title,
  ...Object.values(fields).flatMap((entry) => ('label' in entry ? entry.label : [])),
];

/** The settings described like a record, with the option's own picture. */
export const coreOf = ({ core }: SettingsDeclaration): AnyCore => ({
  path: configOption.path,
  display: '',
  fields: { ...core?.fields, configoption_image_path: configOption.fields!.configoption_image_path },
  rules: core?.rules,
});

function storedIn({ listAs }: SettingsDeclaration, option: ConfigOption | undefined): Values {
  const json = option?.configoption_json;
  // An empty list is truthy and is still wrapped; only a missing value ends as an empty object.
  return (json && (listAs ? { [listAs]: json } : (json as Values))) || {};
}

/** What the form starts with. */
export const valuesOf = (settings: SettingsDeclaration, option: ConfigOption | undefined): Values => ({
  ...merged(merged(asNewRecord(coreOf(settings)), settings.defaults ?? {}), storedIn(settings, option)),
  configoption_image_path: option?.configoption_image_path,
  configoption_image_name: option?.configoption_image_name,
  configoption_description: option?.description,
});

/** The whole option with what one section has sent: settings that it does not show stay as they are. */
export function optionWith(settings: SettingsDeclaration, option: ConfigOption | undefined, sent: Values): object {
  // Taken out so that they do not end up among the settings in the JSON.
  const { configoption_description: description, removed_files, ...changes } = sent;
  const json = merged(storedIn(settings, option), changes);
  // For the description, undefined means not sent, which keeps the stored one or falls back to the
  // option's name; null means cleared and is stored as ''.
  return {
    configoption_name: settings.option,
    description: description === undefined ? (option?.description ?? settings.option) : (description ?? ''),
    configoption_json: settings.listAs ? (json[settings.listAs] ?? []) : json,
    removed_files,
  };
}

import { configOption } from '../../../domain/admin/config/config-option.ts';
import { LANGUAGES, type Language } from '../../../domain/admin/config/languages.ts';
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import { seed } from '../../engine/seeds/seed.ts';

/** Installations from before Telugu: enterprises that offered every language go on offering every language. */
export default seed('telugu', 12, async ({ work }) => {
  const before = LANGUAGES.filter(({ language_code }) => language_code !== 'te');
  const all = await work.records.find(configOption, {
    path: 'configoption_name',
    is: configOptionNamesEnum.GENERAL_SETTINGS,
  });
  for (const { _id, configoption_json } of all) {
    const settings = configoption_json as { languages?: Language[] };
    const chosen = new Set(settings.languages?.map(({ language_id }) => Number(language_id)));
    if (chosen.size === before.length && before.every(({ language_id }) => chosen.has(language_id)))
      await work.records.update(configOption, _id, { configoption_json: { ...settings, languages: [...LANGUAGES] } });
  }
});

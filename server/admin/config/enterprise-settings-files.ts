import { configOption } from '../../../domain/admin/config/config-option.ts';
import { LANGUAGES, type Language } from '../../../domain/admin/config/languages.ts';
import { publication } from '../../engine/publisher/publication.ts';
import { openSettings } from './option-secrets.ts';

/** The enterprise's general settings, and the languages it has chosen. */
export default publication('enterprise_settings', {
  from: ['configoptions'],
  async files(work, enterpriseId) {
    const general = await work.records.first(configOption, {
      all: [
        { path: 'enterprise.enterprise_id', is: enterpriseId },
        { path: 'configoption_name', is: 'generalSettings' },
      ],
    });
    const settings = openSettings(
      work,
      'generalSettings',
      (general?.configoption_json ?? {}) as Record<string, unknown>,
    );
    const chosen = (settings['languages'] as Language[] | undefined)?.map((language) => Number(language.language_id));
    const languages = LANGUAGES.filter((language) => !chosen?.length || chosen.includes(language.language_id));
    return {
      'enterprise_settings/enterprise_settings.json': settings,
      'languages.json': languages.map((language) => ({
        ...language,
        ID: language.language_id,
        NAME: language.language_display_name,
      })),
    };
  },
});

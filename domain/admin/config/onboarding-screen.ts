import { flag, image, number, richText, translations } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LanguageTranslationEntry, TenantRecord } from '../../records/references.ts';

/** One of the slides that introduce the app to someone new. */
export interface OnboardingScreen extends TenantRecord {
  /** Its place among the enterprise's slides; older records hold it as a text. */
  display_sequence: number | string;
  is_enabled: boolean;
  /** Markup, as people write it in the editor. */
  description: string;
  onboard_image_path: string;
  onboard_image_name: string;
  language_translations: LanguageTranslationEntry[];
}

export const onboardingScreen = core<OnboardingScreen>({
  path: 'onboardscreens',
  display: 'display_sequence',
  search: ['description'],
  page: 'ONBOARD_SCREENS',
  json: 'OnboardData',
  fields: {
    display_sequence: number({ required: true, min: 0, max: 9999 }),
    is_enabled: flag(true),
    description: richText({ required: true }),
    onboard_image_path: image('onboardImage', 'onboard_image_name', { public: true, required: true }),
    language_translations: translations(),
  },
});

const placeOf = ({ display_sequence }: Pick<OnboardingScreen, 'display_sequence'>) =>
  Number.parseInt(String(display_sequence), 10);

/** The slides that are shown, in their order. */
export const shownScreens = <T extends Pick<OnboardingScreen, 'display_sequence' | 'is_enabled'>>(
  screens: readonly T[],
): T[] => screens.filter((screen) => screen.is_enabled === true).sort((a, b) => placeOf(a) - placeOf(b));

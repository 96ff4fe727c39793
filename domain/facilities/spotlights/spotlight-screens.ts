import { paragraphsOf } from '../sites/floors-data.ts';
import {
  ANOTHER_SPOTLIGHT,
  leadsToScreen,
  type FacilitySpotlightConfiguration,
  type LinkToScreen,
  type SpotlightAnswer,
  type SpotlightBlock,
} from './spotlight-configuration.ts';
import type { FacilitySpotlight } from './spotlight.ts';

export interface ScreenButton extends Pick<SpotlightBlock, 'block_id' | 'block_name' | 'html_content' | 'position'> {
  /** Leads to another entry of the file, or to a page of the app. */
  link_to_screen: LinkToScreen & { navigation_screen?: string; navigation_path?: string };
}

export interface SpotlightScreen extends Pick<
  FacilitySpotlight,
  'facility' | 'screen_display_name' | 'title' | 'description' | 'image_path' | 'image_name'
> {
  question: string;
  answers: SpotlightAnswer[];
  block_content: ScreenButton[];
}

/** The published file of one language. Its keys are the screens' ids, so a facility's oldest screen comes first. */
export type SpotlightScreens = Record<string, SpotlightScreen>;

const inLanguage = <T extends { is_enabled: boolean; language: { language_code: string } }>(
  entries: readonly T[] | undefined,
  language: string,
) => (entries ?? []).filter((one) => one.is_enabled && one.language.language_code === language);

/** Only what is enabled; answers and buttons that would lead nowhere are left out. */
export function screensIn(
  language: string,
  spotlights: readonly FacilitySpotlight[],
  configurations: readonly FacilitySpotlightConfiguration[],
  pageRoutes: ReadonlyMap<string, string>,
): SpotlightScreens {
  const shown = new Map(spotlights.filter((one) => one.is_enabled).map((one) => [String(one._id), one]));
  const configured = new Map(
    configurations.filter((one) => one.is_enabled).map((one) => [String(one.spotlight_screen.screen_id), one]),
  );

  function targetOf(link: LinkToScreen | undefined) {
    const id = link?.object_id ?? '';
    if (leadsToScreen(link)) return shown.has(id) ? { navigation_screen: id } : undefined;
    return pageRoutes.has(id) ? { navigation_path: pageRoutes.get(id) } : undefined;
  }

  function contentOf(configuration: FacilitySpotlightConfiguration | undefined) {
    const { question, answers, block_content } = configuration?.spotlight_screen ?? {};
    const entries = inLanguage(configuration?.language_translations, language);
    const translated = (answerId: number, blockId: number) =>
      entries.find((one) => (one.answer_id || 0) === answerId && (one.block_id || 0) === blockId)?.display_name;
    return {
      question: question ? (translated(0, 0) ?? question) : '',
      answers: (answers ?? [])
        .filter(({ screen_id }) => shown.has(screen_id))
        .map((one) => ({ ...one, answer: translated(one.answer_id, 0) ?? one.answer })),
      block_content: (block_content ?? [])
        .toSorted((a, b) => a.display_sequence - b.display_sequence)
        .flatMap(({ block_id, block_name, html_content, position, link_to_screen }) => {
          const [target, text] = [targetOf(link_to_screen), translated(0, block_id)];
          const leaves = html_content === ANOTHER_SPOTLIGHT;
          if (!target && !leaves) return [];
          return {
            block_id,
            block_name: text ?? block_name,
            html_content: leaves ? html_content : (text ?? html_content),
            position,
            link_to_screen: { ...link_to_screen, ...target },
          };
        }),
    };
  }

  return Object.fromEntries(
    [...shown].map(([key, one]) => {
      // A renamed screen can have been translated again.
      const texts = inLanguage(one.language_translations, language).at(-1);
      const screen: SpotlightScreen = {
        facility: one.facility,
        screen_display_name: texts?.display_name ?? one.screen_display_name,
        title: texts?.title ?? one.title,
        description: paragraphsOf([texts?.description]) || one.description || '',
        image_path: one.image_path ?? '',
        image_name: one.image_name ?? '',
        ...contentOf(configured.get(key)),
      };
      return [key, screen];
    }),
  );
}

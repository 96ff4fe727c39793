import {
  completedBlock,
  isUntouched,
  leadsToScreen,
  spotlightConfiguration,
  translationsFor,
  type ListedScreen,
  type ScreenContent,
} from '../../../domain/facilities/spotlights/spotlight-configuration.ts';
import { spotlight, type FacilitySpotlight } from '../../../domain/facilities/spotlights/spotlight.ts';
import { notValid } from '../../engine/http/refusal.ts';
import { isObject } from '../../engine/records/clean-body.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Work } from '../../engine/work.ts';

/** Forms send these as "spotlight_screen.question" and so on. */
const PARTS = ['screen_id', 'question', 'block_content', 'answers'];

async function checkContent(content: Required<ScreenContent>, { facility }: FacilitySpotlight, { records }: Work) {
  const blocks = content.block_content;
  const screens = await records.find(spotlight, { path: 'facility.facility_id', is: facility.facility_id });
  const targets = [
    ...content.answers.map(({ screen_id }) => screen_id),
    ...blocks.filter(({ link_to_screen }) => leadsToScreen(link_to_screen)).map(({ object_id }) => object_id),
  ];
  if (targets.some((id) => id && !screens.some(({ _id }) => String(_id) === id))) throw notValid('spotlight_screen');
}

export default collection(spotlightConfiguration, {
  follows: [spotlight],

  adapt({ body, before }) {
    const nested = body['spotlight_screen'];
    const sent = Object.fromEntries(
      PARTS.map((part) => [part, `spotlight_screen.${part}`] as const)
        .filter(([, key]) => key in body)
        .map(([part, key]) => [part, body[key]]),
    );
    if (nested === undefined && !Object.keys(sent).length) return body;
    const stored = before?.spotlight_screen;
    const kept = stored && { screen_id: stored.screen_id };
    return { ...body, spotlight_screen: { ...stored, ...(isObject(nested) && nested), ...sent, ...kept } };
  },

  async beforeWrite({ draft, work, before }) {
    const { screen_id, question, answers, block_content } = draft.spotlight_screen ?? before!.spotlight_screen;
    const screen = (await work.records.get(spotlight, screen_id))!;
    const content = {
      question: question ?? '',
      answers: !answers || answers.every(isUntouched) ? [] : answers,
      block_content: (block_content ?? []).map(completedBlock),
    };
    await checkContent(content, screen, work);
    const translations = draft.language_translations ?? before?.language_translations ?? [];
    draft.facility = screen.facility;
    draft.spotlight_screen = { screen_id, ...content };
    draft.language_translations = translationsFor(content, translations);
  },

  async present({ records: rows, work, request }) {
    if (!request || !rows.length) return;
    const ids = rows.map(({ spotlight_screen }) => spotlight_screen.screen_id);
    const screens = new Map<number, ListedScreen>();
    for (const { _id, screen_display_name, title } of await work.records.find(spotlight, { path: '_id', is: ids }))
      screens.set(_id, { _id, screen_display_name, title });
    for (const { spotlight_screen } of rows)
      Object.assign(spotlight_screen, { screen_id: screens.get(spotlight_screen.screen_id) });
  },
});

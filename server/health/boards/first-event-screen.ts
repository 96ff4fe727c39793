/*
 * Seeds the dashboard of the hall's big screen, with a layout for phones too, by handing its own
 * devices and widget table to `addBoard`. Some widgets use a live marker and the others a piece of
 * html with names in double braces. Those names are fields of the figure that the widget's
 * `wellness_element` selects from the hall message.
 */
import type { FigureKey } from '../../../domain/health/boards/board-messages.ts';
import { LIVE_MARKERS } from '../../../domain/reports/dashboards/widget-markers.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { addBoard, type FirstWidget } from './first-boards.ts';

/**
 * The literal types make the compiler ask for a place on both screens in each widget below.
 */
const DEVICES = ['BIG_SCREEN', 'MOBILE'] as const;
type HallWidget = FirstWidget<(typeof DEVICES)[number]>;

/**
 * The action starts at 3000 ms and ends at 6000 ms. Where a widget below brings its own html,
 * `actionTag` is also a class of its symbol, so rename the two together.
 */
const celebrating = (wellness_element: FigureKey, actionTag: string, audioFile: string): HallWidget['click'] => ({
  wellness_element,
  actionTag,
  audioFile,
  actionClass: 'celebrates',
  actionStartms: 3000,
  actionEndms: 6000,
});

/**
 * `symbol` and `unit` are filled in here, while the name in double braces stays in the stored text
 * until a figure is shown.
 */
const counted = (symbol: string, unit: string) =>
  `<div class="with-picture">${symbol}<div><p class="count">{{total_count}}</p><p>${unit}</p></div></div>`;

/**
 * The name and the picture come from the figure's `user_profile`. `total_count` is in the unit
 * that the figure counts: points for TOP_FANMETRIC, cheers for TOP_CHEERS.
 */
const topFan = (unit: string) =>
  `<div class="with-picture"><img class="face" src="{{user_image_path}}/{{user_image_name}}" alt=""><div><p class="name">{{f_name}} {{l_name}}</p><p>{{total_count}} ${unit}</p></div></div>`;

/**
 * The keys become the widget names. The layout is 16 columns wide on BIG_SCREEN and 3 on MOBILE,
 * without overlaps. A widget that grows on a phone has to push down all those below it, as they
 * are stacked row by row.
 */
const WIDGETS: Readonly<Record<string, HallWidget>> = {
  Cheers: {
    about: 'All cheers, and those of the last minute.',
    html: LIVE_MARKERS.cheers,
    click: celebrating('CHEERS', 'hall-cheers', 'assets/cheersound.mp3'),
    at: { BIG_SCREEN: [0, 0, 5, 3], MOBILE: [0, 0, 3, 2] },
  },
  'Top fan': {
    about: 'The fan with the most points.',
    html: topFan('points'),
    click: { wellness_element: 'TOP_FANMETRIC' },
    at: { BIG_SCREEN: [5, 0, 4, 3], MOBILE: [0, 2, 3, 1] },
  },
  'Fans leaderboard': {
    about: 'The ten fans with the most points.',
    html: LIVE_MARKERS.leaderboard,
    at: { BIG_SCREEN: [9, 0, 7, 6], MOBILE: [0, 5, 3, 4] },
  },
  'Heart rate': {
    about: 'The average of the heart rates that fans have shared.',
    html: '<div class="with-picture"><i class="fas fa-heart-pulse symbol hall-heart"></i><div><p class="count">{{total_avg}}</p><p>beats per minute on average</p><p>{{latest_avg}} in the last minute</p></div></div>',
    click: celebrating('HEART_RATE', 'hall-heart', 'assets/cheersound.mp3'),
    at: { BIG_SCREEN: [0, 3, 5, 3], MOBILE: [0, 3, 3, 1] },
  },
  'Loudest fan': {
    about: 'The fan who has cheered the most.',
    html: topFan('cheers'),
    click: { wellness_element: 'TOP_CHEERS' },
    at: { BIG_SCREEN: [5, 3, 4, 3], MOBILE: [0, 4, 3, 1] },
  },
  'Fan metric': {
    about: 'Points for each fan.',
    html: '<div class="with-picture"><i class="fas fa-trophy symbol hall-trophy"></i><div><p class="count">{{total_avg}}</p><p>points for each fan</p></div></div>',
    click: celebrating('FANMETRIC', 'hall-trophy', 'assets/cheersound.mp3'),
    at: { BIG_SCREEN: [0, 6, 4, 2], MOBILE: [0, 9, 3, 1] },
  },
  Whistles: {
    about: 'How often fans have whistled.',
    html: counted('<img class="symbol hall-whistle" src="assets/images/whistle.svg" alt="">', 'whistles'),
    click: celebrating('WHISTLES', 'hall-whistle', 'assets/whistle.mp3'),
    at: { BIG_SCREEN: [4, 6, 4, 2], MOBILE: [0, 10, 3, 1] },
  },
  Claps: {
    about: 'How often fans have clapped.',
    html: counted('<i class="fas fa-hands-clapping symbol hall-claps"></i>', 'rounds of applause'),
    click: celebrating('CLAPS', 'hall-claps', 'assets/claps.wav'),
    at: { BIG_SCREEN: [8, 6, 4, 2], MOBILE: [0, 11, 3, 1] },
  },
  Waves: {
    about: 'How often fans have started a wave.',
    html: counted('<i class="fas fa-water symbol hall-waves"></i>', 'waves'),
    click: celebrating('WAVES', 'hall-waves', 'assets/cheersound.mp3'),
    at: { BIG_SCREEN: [12, 6, 4, 2], MOBILE: [0, 12, 3, 1] },
  },
};

/**
 * The promise of `addBoard` is returned, so the seed can wait for it and sees its failure.
 */
export default seed('screen of live events', 16, (seeding) =>
  addBoard(seeding, ['Event screen', 'The big screen in the hall of a live event.'], DEVICES, WIDGETS),
);

import { numbers } from './enumerations.ts';

/** Cheers needed for a whistle, clap or wave, and the points that each action earns. */
export const fanMetricPointsEnum = numbers({
  WHISTLES: 25,
  CLAPS: 10,
  WAVES: 30,
  PUBLISH_FREQUENCY: 10000,
  FANMETRIC_SLIDER_MAX_VALUE: 100,
  FANMETRIC_FREQUENCY_IN_SEC: 60,
  CHEER_FANMETRIC_POINTS: 1,
  REDEEM_WHISTLE_FANMETRIC_POINTS: 2,
  REDEEM_WAVE_FANMETRIC_POINTS: 2,
  REDEEM_CLAP_FANMETRIC_POINTS: 2,
  SHARE_HEART_RATE_FANMETRIC_POINTS: 4,
});

export const paginationCountsEnum = numbers({
  MIN_VALUE: 10,
  MAX_VALUE: 100,
  DIFF_VALUE: 5,
  DIGI_PAGINATION_PER_PAGE_COUNT: 12,
  DIGI_TAB_PAGINATION_PER_PAGE_COUNT: 6,
  COMPLIMENTS_PAGINATION_PER_PAGE_COUNT: 4,
  GRID_VIEW_PAGINATION_PER_PAGE_COUNT: 12,
  TEAMS_PAGINATION_PER_PAGE_COUNT: 9,
  ATHLETES_PAGINATION_PER_PAGE_COUNT: 9,
  COACHES_PAGINATION_PER_PAGE_COUNT: 9,
  EVENTS_PAGINATION_PER_PAGE_COUNT: 10,
  VIEW_LIST_PER_PAGE_COUNT: 9,
  STATS_PAGINATION_PER_PAGE_COUNT: 5,
});

/** Bounds and step of the base font size in rem, and how much larger each area of the screen is, in percent. */
export const fontScalingEnum = {
  UNIT_OF_MEASURE: '',
  MIN_BASE_FONT_SIZE: 0.875,
  FONT_SIZE_INC_STEPS: 0.1,
  MAX_BASE_FONT_SIZE: 1.125,
  REGULAR_CONTENT_INC_PERCENTAGE: 0,
  TOP_MENU_INC_PERCENTAGE: 37,
  SIDE_MENU_INC_PERCENTAGE: 37,
  HEADER_PROFILE_MENU_INC_PERCENTAGE: 14,
  HEADER_TITLE_INC_PERCENTAGE: 30,
  TITLE_INC_PERCENTAGE: 80,
  SECTION_TITLE_INC_PERCENTAGE: 70,
  ACCORDION_TITLE_INC_PERCENTAGE: 30,
  MODAL_TITLE_INC_PERCENTAGE: 30,
  FOOTER_INC_PERCENTAGE: 10,
} as const;

const slides = (phone: number, wide: number, tablet: number, desktop: number) => ({
  SLIDES_PERVIEW_320: phone,
  SLIDES_PERVIEW_480: wide,
  SLIDES_PERVIEW_640: tablet,
  SLIDES_PERVIEW_1024: desktop,
});

/** Slides shown at once by the image sliders, by window width. */
export const teamViewSlidesEnum = slides(1, 2, 3, 4);
export const fansSlidesEnum = slides(3, 3, 3, 3);
export const homeScreenSlidesEnum = slides(1, 2, 2, 4);
export const assetsSlidesEnum = slides(1, 2, 3, 4);

/** Longest name of a survey, a poll or a group. */
export const nameMaxLength = 80;
/** The first element lists the font sizes that the preferences offer, in rem. */
export const fontSizesList = ['0.875,0.9,1,1.1,1.125'];

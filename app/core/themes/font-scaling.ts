import { fontScalingEnum } from '../../../domain/constants/figures.ts';
import { styleRule } from './themes.ts';

/** The areas of the screen and how much larger than the base size each is, in percent. */
const AREAS = {
  '--topmenu-font-size': fontScalingEnum.TOP_MENU_INC_PERCENTAGE,
  '--sidemenu-font-size': fontScalingEnum.SIDE_MENU_INC_PERCENTAGE,
  '--body-font-size': fontScalingEnum.REGULAR_CONTENT_INC_PERCENTAGE,
  '--footer-font-size': fontScalingEnum.FOOTER_INC_PERCENTAGE,
  '--header-profile-menu-font-size': fontScalingEnum.HEADER_PROFILE_MENU_INC_PERCENTAGE,
  '--header-title-font-size': fontScalingEnum.HEADER_TITLE_INC_PERCENTAGE,
  '--block-title-font-size': fontScalingEnum.TITLE_INC_PERCENTAGE,
  '--section-title-font-size': fontScalingEnum.SECTION_TITLE_INC_PERCENTAGE,
  '--accordion-title-font-size': fontScalingEnum.ACCORDION_TITLE_INC_PERCENTAGE,
  '--modal-title-font-size': fontScalingEnum.MODAL_TITLE_INC_PERCENTAGE,
};

const size = (base: number, percent: number) => `${base + (base * percent) / 100}rem`;

export const areaSizesRule = (base: number): string =>
  styleRule('body', Object.fromEntries(Object.entries(AREAS).map(([name, percent]) => [name, size(base, percent)])));

export function areaFontSizes(base: number): string {
  const regular = size(base, fontScalingEnum.REGULAR_CONTENT_INC_PERCENTAGE);
  return styleRule(':root', { '--bs-body-font-size': regular, 'font-size': regular }) + areaSizesRule(base);
}

/** "Open Sans" for OPEN_SANS. Only the first underscore becomes a blank. */
export const fontFamily = (lookupName: string): string =>
  lookupName
    .replace('_', ' ')
    .toLowerCase()
    .split(' ')
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1))
    .join(' ')
    .trim() || 'Open Sans';

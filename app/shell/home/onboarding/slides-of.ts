import { type OnboardingScreen, shownScreens } from '../../../../domain/admin/config/onboarding-screen.ts';
import type { Slide } from '../../../framework/slides/slides.component.ts';

/** The screens that are shown, as slides. */
export const slidesOf = (screens: readonly OnboardingScreen[]): Slide[] =>
  shownScreens(screens).map((screen) => ({
    ...screen,
    image_path: screen.onboard_image_path,
    image_name: screen.onboard_image_name,
  }));

import { homeScreenSlidesEnum } from '../../../../domain/constants/figures.ts';

const { SLIDES_PERVIEW_320, SLIDES_PERVIEW_480, SLIDES_PERVIEW_640, SLIDES_PERVIEW_1024 } = homeScreenSlidesEnum;

/** How many slides a window of this width shows at once; nothing is set for the smallest ones. */
export const slidesPerView = (width: number): number | undefined =>
  width >= 1024
    ? SLIDES_PERVIEW_1024
    : width >= 640
      ? SLIDES_PERVIEW_640
      : width >= 480
        ? SLIDES_PERVIEW_480
        : width >= 320
          ? SLIDES_PERVIEW_320
          : undefined;

export interface SliderState {
  /** How many slides have been in view so far, from the first one on. */
  readonly imageClickIndex: number;
  readonly isImagePrv: boolean;
  readonly isImageNext: boolean;
}

/** Which arrows lead to slides that are out of view. */
export const sliderState = (slides: number, perView: number, imageClickIndex: number): SliderState => ({
  imageClickIndex,
  isImagePrv: imageClickIndex > perView,
  isImageNext: imageClickIndex < slides,
});

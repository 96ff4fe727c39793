import { names, numbers } from './enumerations.ts';

type Size = readonly [width: number, height: number];

/** Image sizes of a sponsor banner for each of its positions: the four wide ones share a size, and so do the two sides. */
const sizes = (wide: Size, list: Size, grid: Size, side: Size) =>
  numbers({
    TOP_IMAGE_HEIGHT: wide[1],
    TOP_IMAGE_WIDTH: wide[0],
    BOTTOM_IMAGE_HEIGHT: wide[1],
    BOTTOM_IMAGE_WIDTH: wide[0],
    BODY_1_IMAGE_HEIGHT: wide[1],
    BODY_1_IMAGE_WIDTH: wide[0],
    BODY_2_IMAGE_HEIGHT: wide[1],
    BODY_2_IMAGE_WIDTH: wide[0],
    LIST_IMAGE_HEIGHT: list[1],
    LIST_IMAGE_WIDTH: list[0],
    GRID_IMAGE_HEIGHT: grid[1],
    GRID_IMAGE_WIDTH: grid[0],
    LEFT_IMAGE_HEIGHT: side[1],
    LEFT_IMAGE_WIDTH: side[0],
    RIGHT_IMAGE_HEIGHT: side[1],
    RIGHT_IMAGE_WIDTH: side[0],
  });

export const bannerImageSizesLargeEnum = sizes([1200, 150], [1200, 150], [250, 250], [150, 1200]);
export const bannerImageSizesSmallEnum = sizes([350, 50], [350, 50], [100, 100], [50, 350]);
export const bannerImageSizesMediumEnum = sizes([768, 96], [768, 60], [140, 140], [96, 768]);
export const bannerImageSizesExtraLargeEnum = sizes([1400, 175], [1400, 175], [300, 300], [175, 1400]);

export const bannerPositionsEnum = names('TOP', 'BOTTOM', 'BODY_1', 'BODY_2', 'LIST', 'GRID', 'LEFT', 'RIGHT');

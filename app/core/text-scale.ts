/** How much larger the browser's text size is than the usual one: for libraries that lay out in pixels. */
export const textScale = (): number => parseFloat(getComputedStyle(document.documentElement).fontSize) / 16;

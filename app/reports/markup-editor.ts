/** How the HTML of statistics and widgets is edited. */
export const MARKUP_EDITOR = {
  source: true,
  height: '15rem',
  placeholder: 'RICH_TEXT.ENTER',
  without: ['link'],
} as const;

/** How the HTML of statistics and widgets is edited. */
export const MARKUP_EDITOR = {
  source: true,
  height: '15rem',
  placeholder: 'Enter text here...',
  without: ['link'],
} as const;

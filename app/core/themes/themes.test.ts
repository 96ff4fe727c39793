import { expect, test } from 'vitest';
import { contrast, dark, light, THEMES, themeSheet, themeVariables } from './themes.ts';

/** Pairs of text and background variables. */
const GROUNDS: Readonly<Record<string, readonly string[]>> = {
  '--body-bg-color': [
    'body-text',
    'page-title-text',
    'page-title-menu-link',
    'page-title-menu-link-active',
    'sidebar-menu-link-active',
  ],
  '--header-bg-color': ['header-text', 'header-menu-link', 'header-menu-link-active'],
  '--footer-bg-color': ['footer-text', 'footer-menu-link'],
  '--sidebar-bg-color': ['sidebar-text', 'sidebar-menu-link'],
  '--sidebar-menu-link-active-bg-color': ['sidebar-menu-link-active'],
  '--submenu-bg-color': ['submenu-link'],
  '--submenu-link-active-bg-color': ['submenu-link-active'],
  '--body-top-block-bg-color': ['body-top-block-text'],
  '--body-top-block-link-bg-color': ['body-top-block-link'],
  '--body-middle-block-bg-color': ['body-middle-block-text', 'sidebar-menu-link-active'],
  '--table-header-bg-color': ['table-header-text'],
  '--tab-header-bg-color': ['tab-header-text'],
  '--accordion-header-bg-color': ['accordion-header-text'],
  '--calendar-views-bg-color': ['calendar-views-text'],
  '--calendar-views-active-bg-color': ['calendar-views-active-text'],
  '--calendar-header-bg-color': ['calendar-header-text', 'calendar-header-link'],
  '--calendar-body-active-bg-color': ['calendar-body-active-text'],
  '--calendar-events-bg-color': ['calendar-events-text'],
  '--button-primary-bg-color': ['button-primary-text'],
  '--button-secondary-bg-color': ['button-secondary-text'],
};

test.each(THEMES)('every text of the theme $name can be read, in its light and dark mode too', ({ palette }) => {
  for (const [mode, shown] of Object.entries({ palette, dark: dark(palette.accent), light: light(palette.accent) })) {
    const variables = themeVariables(shown);
    for (const [ground, texts] of Object.entries(GROUNDS))
      for (const text of texts)
        expect(contrast(variables[`--${text}-color`]!, variables[ground]!), `${text}, ${mode}`).toBeGreaterThanOrEqual(
          4.5,
        );
  }
});

test('sheets set all variables, but the two that leave some to the base sheet', () => {
  const sizes = THEMES.map((theme) => [theme.name, themeSheet(theme).match(/^ {2}--/gm)!.length]);
  expect(Object.fromEntries(sizes.filter(([, size]) => size !== 68))).toEqual({ DARK: 62, CALVENTO: 33 });
});

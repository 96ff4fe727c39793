/** The few colours that a theme is made of; all variables of a style sheet follow from them. */
export interface Palette {
  /** Buttons, links and whatever is chosen. */
  readonly accent: string;
  readonly onAccent: string;
  readonly page: string;
  /** Cards, tables and bars, which lie on the page. */
  readonly surface: string;
  readonly text: string;
  readonly header: string;
  readonly onHeader: string;
}

export interface Theme {
  readonly name: string;
  readonly sheet: string;
  readonly palette: Palette;
  /** Variables that the sheet leaves to the base sheet. */
  readonly without?: RegExp;
}

type Rgb = readonly [number, number, number];

export const components = (colour: string): Rgb => {
  const hex = colour.replace('#', '');
  const full = hex.length === 3 ? [...hex].map((digit) => digit + digit).join('') : hex;
  const value = Number.parseInt(full, 16);
  return [(value >> 16) & 255, (value >> 8) & 255, value & 255];
};

/** `share` of the first colour, the rest of the second. */
export const mix = (first: string, second: string, share: number): string => {
  const [a, b] = [components(first), components(second)];
  return `#${a
    .map((part, i) =>
      Math.round(part * share + b[i]! * (1 - share))
        .toString(16)
        .padStart(2, '0'),
    )
    .join('')}`;
};

const luminance = (colour: string) => {
  const [r, g, b] = components(colour).map((part) => {
    const value = part / 255;
    return value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4;
  }) as [number, number, number];
  return 0.2126 * r + 0.7152 * g + 0.0722 * b;
};

export const contrast = (first: string, second: string): number => {
  const [light, dark] = [luminance(first), luminance(second)].sort((a, b) => b - a) as [number, number];
  return (light + 0.05) / (dark + 0.05);
};

/** White or near-black, whichever has more contrast; pure black when neither reaches 4.5:1. */
export const readableOn = (colour: string): string => {
  const easier = contrast('#ffffff', colour) >= contrast('#1b1f24', colour) ? '#ffffff' : '#1b1f24';
  return contrast(easier, colour) >= 4.5 ? easier : '#000000';
};

/** Mixes the colour towards the text colour until it reaches 4.5:1 on the surface. */
export const legible = (colour: string, surface: string, text: string): string => {
  for (let share = 1; share > 0; share -= 0.1) {
    const found = mix(colour, text, share);
    if (contrast(found, surface) >= 4.5) return found;
  }
  return text;
};

/** The style variables of a palette, by name. Those in `WITH_RGB` also have a form of three decimal components. */
export function themeVariables(palette: Palette): Record<string, string> {
  const { accent, onAccent, page, surface, text, header, onHeader } = palette;
  const quiet = mix(text, surface, 0.06);
  const chosen = mix(accent, surface, 0.12);
  const link = legible(accent, surface, text);
  const linkOnChosen = legible(accent, chosen, text);
  const muted = mix(text, surface, 0.74);
  const headerLink = mix(onHeader, header, 0.85);
  const variables: Record<string, string> = {
    '--background': page,
    '--body-bg-color': page,
    '--body-text-color': text,
    '--header-bg-color': header,
    '--header-text-color': onHeader,
    '--header-menu-link-color': headerLink,
    '--header-menu-link-active-color': legible(accent, header, onHeader),
    '--page-title-bg-color': page,
    '--page-title-text-color': text,
    '--page-title-menu-link-color': muted,
    '--page-title-menu-link-active-color': link,
    '--footer-bg-color': surface,
    '--footer-text-color': muted,
    '--footer-menu-link-color': muted,
    '--sidebar-bg-color': surface,
    '--sidebar-text-color': text,
    '--sidebar-logo-bgcolor': surface,
    '--sidebar-menu-link-color': mix(text, surface, 0.82),
    '--sidebar-menu-link-active-color': linkOnChosen,
    '--sidebar-menu-link-active-bg-color': chosen,
    '--submenu-bg-color': surface,
    '--submenu-link-color': muted,
    '--submenu-link-active-color': linkOnChosen,
    '--submenu-link-active-bg-color': chosen,
    '--body-top-block-bg-color': chosen,
    '--body-top-block-text-color': text,
    '--body-top-block-link-bg-color': accent,
    '--body-top-block-link-color': onAccent,
    '--body-middle-block-bg-color': surface,
    '--body-middle-block-text-color': text,
    '--table-header-bg-color': quiet,
    '--table-header-text-color': muted,
    '--tab-header-bg-color': surface,
    '--tab-header-text-color': link,
    '--accordion-header-bg-color': quiet,
    '--accordion-header-text-color': text,
    '--accordion_header-text-color': text,
    '--calendar-views-bg-color': surface,
    '--calendar-views-text-color': muted,
    '--calendar-views-active-bg-color': accent,
    '--calendar-views-active-text-color': onAccent,
    '--calendar-header-bg-color': quiet,
    '--calendar-header-text-color': text,
    '--calendar-header-link-color': legible(accent, quiet, text),
    '--calendar-body-link-color': text,
    '--calendar-body-active-bg-color': chosen,
    '--calendar-body-active-text-color': linkOnChosen,
    '--calendar-events-bg-color': accent,
    '--calendar-events-text-color': onAccent,
    '--button-primary-bg-color': accent,
    '--button-primary-text-color': onAccent,
    '--button-secondary-bg-color': mix(text, surface, 0.1),
    '--button-secondary-text-color': text,
  };
  return withComponents(variables);
}

/** Adds the "-rgb" variants of the variables. */
export const withComponents = (variables: Readonly<Record<string, string>>): Record<string, string> => ({
  ...variables,
  ...Object.fromEntries(WITH_RGB.map((name) => [`${name}-rgb`, components(variables[name]!).join(', ')])),
});

const WITH_RGB = [
  '--body-text-color',
  '--header-bg-color',
  '--header-menu-link-active-color',
  '--page-title-bg-color',
  '--sidebar-bg-color',
  '--sidebar-menu-link-color',
  '--sidebar-menu-link-active-bg-color',
  '--submenu-link-color',
  '--submenu-link-active-bg-color',
  '--body-middle-block-text-color',
  '--table-header-bg-color',
  '--tab-header-bg-color',
  '--calendar-views-bg-color',
  '--button-primary-bg-color',
  '--button-secondary-bg-color',
];

const INK = '#1b1f24';
export const LIGHT = { page: '#f6f7f9', surface: '#ffffff', text: INK, header: '#ffffff', onHeader: INK } as const;
export const DARK = {
  page: '#14171b',
  surface: '#1d2126',
  text: '#e8eaed',
  header: '#1d2126',
  onHeader: '#e8eaed',
} as const;

export const light = (accent: string): Palette => ({ ...LIGHT, accent, onAccent: readableOn(accent) });
export const dark = (accent: string): Palette => {
  const bright = legible(accent, DARK.surface, DARK.text);
  return { ...DARK, accent: bright, onAccent: readableOn(bright) };
};

const theme = (name: string, file: string, palette: Palette, without?: RegExp): Theme => ({
  name,
  sheet: `assets/css/theme/${file}.css`,
  palette,
  without,
});

export const BASE_THEME: Theme = { name: 'BASE', sheet: 'assets/css/theme.css', palette: light('#0057b2') };

export const THEMES: readonly Theme[] = [
  BASE_THEME,
  theme('DARK', 'dark', dark('#4c8dff'), /^--button-(primary|secondary)-/),
  theme('BLUE', 'indigo-pink', light('#3a4fb8')),
  theme('BURGANDY', 'burgundy', light('#8c1d40')),
  theme('CERULEAN', 'cerulean', light('#00719c')),
  theme('CHAMOISEE', 'chamoisee', light('#8a5a36')),
  theme('HUNTER_GREEN', 'huntergreen', light('#2f6b3f')),
  theme('LIGHT_CYAN', 'lightcyan', light('#0b7285')),
  theme('LIGHT_BROWN', 'lightbrown', light('#95611f')),
  theme('PURPLE_HEART', 'purpleheart', light('#6b2fa0')),
  theme('VERDIGRIS', 'verdigris', light('#0f766e')),
  theme(
    'CALVENTO',
    'calvento',
    light('#b3402a'),
    /^--(page-title|header-menu-link-active|sidebar-text-color|submenu|body-(top|middle)-block|calendar|footer-menu)/,
  ),
];

export const styleRule = (selector: string, variables: Readonly<Record<string, string>>): string =>
  `${selector} {\n${Object.entries(variables)
    .map(([name, value]) => `  ${name}: ${value};`)
    .join('\n')}\n}\n`;

/**
 * A theme's CSS, including `color-scheme`. With `over`, more specific selectors override the theme below whatever the
 * order.
 */
export const themeStyle = (variables: Readonly<Record<string, string>>, page: string, over = false): string =>
  styleRule(over ? 'html:root' : ':root', { 'color-scheme': readableOn(page) === '#ffffff' ? 'dark' : 'light' }) +
  styleRule(over ? 'html body' : 'body', variables);

export const themeSheet = ({ palette, without }: Theme): string =>
  themeStyle(
    Object.fromEntries(Object.entries(themeVariables(palette)).filter(([name]) => !without?.test(name))),
    palette.page,
  );

import type { DefaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { BASE_THEME, legible, type Palette, readableOn, themeVariables, withComponents } from './themes.ts';

export interface EnterpriseTheme {
  readonly palette: Palette;
  readonly variables: Readonly<Record<string, string>>;
}

/** Areas whose background and text colour an enterprise sets; the settings are named like the variables. */
const AREAS = ['header', 'tab-header', 'table-header', 'accordion-header', 'button-primary', 'button-secondary'];

const colour = (value: unknown): string | undefined =>
  typeof value === 'string' && /^#(?:[\da-f]{3}|[\da-f]{6})$/i.test(value.trim()) ? value.trim() : undefined;

const readable = (text: string, ground: string) => legible(text, ground, readableOn(ground));

/** The base theme with the colours that the enterprise has set; texts stay readable whatever was set around them. */
export function enterpriseTheme(settings: Partial<DefaultUiSettings> | undefined): EnterpriseTheme {
  const set = (name: string) => colour(settings?.theme_settings?.[name]);
  const base = BASE_THEME.palette;
  const accent = set('button_primary_bg_color') ?? colour(settings?.application_color) ?? base.accent;
  const header = set('header_bg_color') ?? set('topmenu_bg_color') ?? base.header;
  const palette: Palette = {
    ...base,
    accent,
    onAccent: readableOn(accent),
    header,
    onHeader: readable(set('topmenu_text_color') ?? readableOn(header), header),
  };

  const variables = themeVariables(palette);
  for (const area of AREAS) {
    const setting = area.replaceAll('-', '_');
    const ground = set(`${setting}_bg_color`) ?? variables[`--${area}-bg-color`]!;
    variables[`--${area}-bg-color`] = ground;
    variables[`--${area}-text-color`] = readable(
      set(`${setting}_text_color`) ?? variables[`--${area}-text-color`]!,
      ground,
    );
  }
  variables['--accordion_header-text-color'] = variables['--accordion-header-text-color']!;
  // A top menu in the header's colour lets the header's picture show through.
  const topMenu = set('topmenu_bg_color') ?? header;
  if (topMenu !== header) variables['--header-menu-bg-color'] = topMenu;
  variables['--header-menu-text-color'] = palette.onHeader;
  for (const [setting, name] of [
    ['topmenu_text_color', '--header-menu-text-color'],
    ['topmenu_link_color', '--header-menu-link-color'],
    ['topmenu_link_active_color', '--header-menu-link-active-color'],
  ] as const)
    variables[name] = readable(set(setting) ?? variables[name]!, topMenu);
  return { palette, variables: withComponents(variables) };
}

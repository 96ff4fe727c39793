import { text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';

/** An icon that facility types and facilities can choose. */
export interface UiIcon extends TenantRecord {
  /** A style class of the icon font, such as "fa-stairs". */
  icon_name: string;
  icon_display_name: string;
}

export const uiIcon = core<UiIcon>({
  path: 'uiicons',
  display: 'icon_display_name',
  fields: { icon_name: text({ required: true, max: 60 }), icon_display_name: text({ required: true, max: 60 }) },
});

/** Stands for a place that has no icon, nor its type. */
export const PLACE_ICON = 'fa-location-dot';

/** All style classes that show a facility's or a type's icon. */
export const iconClassOf = (name: string | null | undefined): string =>
  name ? `fas asset-icon-${name} ${name}` : `fas ${PLACE_ICON}`;

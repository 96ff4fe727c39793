import { type FieldSpecs, object, text } from '../../records/fields.ts';

/** An icon of the catalogue, as records keep it. */
export interface ChosenIcon {
  icon_name?: string;
  icon_display_name?: string;
}

export const iconSpecs = (path: string): FieldSpecs => ({
  [path]: object(),
  [`${path}.icon_name`]: text({ max: 80 }),
  [`${path}.icon_display_name`]: text({ max: 80 }),
});

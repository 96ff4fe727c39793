import { pageEnum } from '../../constants/pages.ts';

/** As a parameter's source, these offer the codes of the lookup type that the source column names. */
export const LOOKUP_TABLES: readonly string[] = [pageEnum.LOOKUP_CODES, pageEnum.LOOKUP_TYPES];
export const LOOKUP_DISPLAY_COLUMN = 'lookup_display_name';

export const isLookupTable = (name: string | null | undefined): boolean => LOOKUP_TABLES.includes(name ?? '');

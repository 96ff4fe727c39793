/** A code's key, the text shown for it where that is not simply its words, and its description. */
export interface FirstCode {
  readonly key: string;
  readonly text?: string;
  readonly about?: string;
}

const zone = (key: string, offset: string, places: string): FirstCode => ({ key, text: key, about: `(UTC${offset}) ${places}` });

/** The lookup types and codes of a new installation. */
export const FIRST_LOOKUPS: Readonly<Record<string, readonly (string | FirstCode)[]>> = {
  APPLICATION_NAMES: ['CORE_FEATURES_MANAGER', 'ALUMNI_MANAGER', 'COLLABORATION', 'OMBERLY'],
  USER_ROLES: [
    'SUPER_ADMIN', 'SUB_ADMIN', 'TECH_HELP', 'ADMIN', 'ENTERPRISE_ADMIN', 'ENTERPRISE_END_USER',
    'ENTERPRISE_EXTERNAL_USER', 'GUEST_USER',
  ],
  USER_STATUSES: ['ACTIVE', 'INACTIVE', { key: 'DEACTIVATE', text: 'Deactivated' }],
  ENTERPRISE_STATUSES: ['ACTIVE', 'INACTIVE'],
  ENTERPRISE_TYPES: ['SCHOOLS', 'BUSINESSES'],
  MENU_TYPES: ['HEADER', 'FOOTER', 'DRAWER'],
  UI_THEMES: [
    'BLUE', 'BURGANDY', 'CERULEAN', 'CHAMOISEE', 'HUNTER_GREEN', 'LIGHT_CYAN', 'LIGHT_BROWN', 'PURPLE_HEART', 'VERDIGRIS',
    'CALVENTO', 'DARK',
  ],
  TIME_ZONES: [
    zone('UTC', '+00:00', 'Coordinated universal time'),
    zone('IST', '+05:30', 'Chennai, Kolkata, Mumbai, New Delhi'),
    zone('CET', '+01:00', 'Amsterdam, Berlin, Madrid, Paris, Rome'),
    zone('EST', '-05:00', 'New York, Toronto'),
  ],
  DATE_FORMATS: [
    { key: 'DD_MMM_YYYY', text: 'DD-MMM-YYYY' },
    { key: 'YYYY_MM_DD', text: 'YYYY-MM-DD' },
    { key: 'MM_DD_YYYY', text: 'MM/DD/YYYY' },
  ],
  CURRENCIES: [
    { key: 'USD', text: 'USD', about: 'US dollar' },
    { key: 'EUR', text: 'EUR', about: 'Euro' },
    { key: 'INR', text: 'INR', about: 'Indian rupee' },
  ],
  AMOUNT_FORMATS: [{ key: 'COMMA_POINT', text: '123,456.00' }, { key: 'POINT_COMMA', text: '123.456,00' }],
  FONT_NAMES: ['OPEN_SANS', 'ROBOTO', 'GEORGIA'],
  CALL_PARTICIPANT_STATUSES: ['ADDED', 'JOINED', 'LEFT', 'REJECTED', 'NOT_AVAILABLE'],
};

/*
 * Builds the lists of codes from which preferences are chosen: formats for amounts and dates,
 * currencies, fonts, time zones and themes. The helpers `zone`, `pattern` and `currency` expand
 * short rows into full codes, while plain strings are handed to `lookups` as they are. Codes of
 * zones and currencies read the same in all languages, and only their descriptions are translated.
 * The names of currencies come from the runtime's own language data, those of places from
 * placesIn. A theme is written as an object where its key differs from what its text would
 * suggest, as with BURGANDY.
 */
import { lookups, type FirstCode } from '../../engine/lookups/lookups.ts';
import { words } from './lookup-words.ts';
import { standardNames } from './standard-names.ts';
import { placesIn } from './time-zone-places.ts';

/** Shown after times; people know a zone by this code. The offset is read from the start of the description. */
const zone = (code: string, offset: string, places: string): FirstCode => {
  // zone('NST', '-03:30', 'Newfoundland') gives '(UTC-03:30) Newfoundland'. Keep the sign and the
  // two-digit hours and minutes in new rows, because this text is where the offset is read from.
  // The offset of a row is fixed, so summer time needs a row of its own: PST has -08:00 and PDT
  // has -07:00. Several rows may share an offset, as EST and COT do, and are told apart by their
  // code.
  const about = `(UTC${offset}) ${places}`;
  // The code stands in for its own translation in each language, so a zone looks the same
  // everywhere. placesIn gets the whole description, offset included, and not just the places.
  return { key: code, text: code, about, translations: { hd: code, sp: code, te: code }, aboutIn: placesIn(about) };
};

/** Amounts and dates are shown as the text of the chosen code says. */
const pattern = (text: string): FirstCode => ({ key: text, text });

/**
 * Made once and used for all rows, since standardNames creates one Intl.DisplayNames object per
 * language. With its fallback set to 'none', a well-formed code that the runtime doesn't know
 * gives undefined and not the code itself; a malformed one, such as 'US', throws a RangeError
 * while this module loads.
 */
const currencyNames = standardNames('currency');
/**
 * currency('INR', 'Indian rupee') has 'INR' as key and text, the given words as its description,
 * and the runtime's names for the remaining languages. A new currency therefore needs only its ISO
 * code and one description here.
 */
const currency = (code: string, about: string): FirstCode => ({
  key: code,
  text: code,
  about,
  translations: { hd: code, sp: code, te: code },
  aboutIn: currencyNames(code),
});

/** What people and enterprises set as their preferences. */
export default lookups('CORE_FEATURES_MANAGER', words, {
  AMOUNT_FORMATS: ['123,456.00', '123.456,00', '123 456,00', "123'456.00"].map(pattern),
  CURRENCIES: [
    currency('USD', 'US dollar'),
    currency('EUR', 'Euro'),
    currency('INR', 'Indian rupee'),
    currency('GBP', 'Pound sterling'),
    currency('CAD', 'Canadian dollar'),
    currency('AUD', 'Australian dollar'),
    currency('MXN', 'Mexican peso'),
    currency('AED', 'UAE dirham'),
    currency('BRL', 'Brazilian real'),
    currency('CHF', 'Swiss franc'),
    currency('CNY', 'Chinese yuan'),
    currency('JPY', 'Japanese yen'),
    currency('NZD', 'New Zealand dollar'),
    currency('SGD', 'Singapore dollar'),
    currency('ZAR', 'South African rand'),
  ],
  DATE_FORMATS: ['DD-MMM-YYYY', 'DD/MM/YYYY', 'MM/DD/YYYY', 'YYYY-MM-DD', 'DD.MM.YYYY', 'MMM D, YYYY'].map(pattern),
  FONT_NAMES: ['Open Sans', 'Arial', 'Georgia', 'Tahoma', 'Verdana'],
  TIME_ZONES: [
    zone('UTC', '+00:00', 'Coordinated universal time'),
    zone('SST', '-11:00', 'American Samoa, Midway'),
    zone('HST', '-10:00', 'Hawaii, Tahiti'),
    zone('MART', '-09:30', 'Marquesas Islands'),
    zone('AKST', '-09:00', 'Alaska'),
    zone('PST', '-08:00', 'Los Angeles, Vancouver, Tijuana'),
    zone('PDT', '-07:00', 'Los Angeles, Vancouver, Tijuana (summer)'),
    zone('MST', '-07:00', 'Denver, Edmonton, Phoenix'),
    zone('MDT', '-06:00', 'Denver, Edmonton (summer)'),
    zone('CST', '-06:00', 'Chicago, Mexico City, Winnipeg'),
    zone('CDT', '-05:00', 'Chicago, Winnipeg (summer)'),
    zone('EST', '-05:00', 'New York, Toronto'),
    zone('COT', '-05:00', 'Bogota, Lima, Quito'),
    zone('EDT', '-04:00', 'New York, Toronto (summer)'),
    zone('AST', '-04:00', 'Halifax, San Juan, Caracas'),
    zone('NST', '-03:30', 'Newfoundland'),
    zone('BRT', '-03:00', 'Brasilia, Buenos Aires, Montevideo'),
    zone('NDT', '-02:30', 'Newfoundland (summer)'),
    zone('FNT', '-02:00', 'Fernando de Noronha, South Georgia'),
    zone('CVT', '-01:00', 'Cape Verde'),
    zone('GMT', '+00:00', 'Accra, Dublin, Lisbon, London'),
    zone('BST', '+01:00', 'Dublin, Lisbon, London (summer)'),
    zone('CET', '+01:00', 'Amsterdam, Berlin, Madrid, Paris, Rome'),
    zone('WAT', '+01:00', 'Algiers, Kinshasa, Lagos'),
    zone('CEST', '+02:00', 'Amsterdam, Berlin, Madrid, Paris, Rome (summer)'),
    zone('EET', '+02:00', 'Athens, Bucharest, Cairo, Helsinki, Kyiv'),
    zone('SAST', '+02:00', 'Harare, Johannesburg, Maputo'),
    zone('EEST', '+03:00', 'Athens, Bucharest, Helsinki, Kyiv (summer)'),
    zone('EAT', '+03:00', 'Addis Ababa, Dar es Salaam, Nairobi'),
    zone('MSK', '+03:00', 'Istanbul, Moscow, Riyadh'),
    zone('IRST', '+03:30', 'Tehran'),
    zone('GST', '+04:00', 'Abu Dhabi, Dubai, Muscat'),
    zone('AFT', '+04:30', 'Kabul'),
    zone('PKT', '+05:00', 'Islamabad, Karachi, Tashkent'),
    zone('IST', '+05:30', 'Chennai, Kolkata, Mumbai, New Delhi'),
    zone('NPT', '+05:45', 'Kathmandu'),
    zone('BDT', '+06:00', 'Almaty, Dhaka, Thimphu'),
    zone('MMT', '+06:30', 'Yangon'),
    zone('ICT', '+07:00', 'Bangkok, Hanoi, Jakarta'),
    zone('HKT', '+08:00', 'Beijing, Hong Kong, Kuala Lumpur, Manila, Singapore'),
    zone('AWST', '+08:00', 'Perth'),
    zone('ACWST', '+08:45', 'Eucla'),
    zone('JST', '+09:00', 'Osaka, Seoul, Tokyo'),
    zone('ACST', '+09:30', 'Adelaide, Darwin'),
    zone('AEST', '+10:00', 'Brisbane, Melbourne, Sydney'),
    zone('ACDT', '+10:30', 'Adelaide (summer)'),
    zone('AEDT', '+11:00', 'Canberra, Melbourne, Sydney (summer)'),
    zone('SBT', '+11:00', 'Honiara, Noumea'),
    zone('NZST', '+12:00', 'Auckland, Suva, Wellington'),
    zone('CHAST', '+12:45', 'Chatham Islands'),
    zone('NZDT', '+13:00', 'Auckland, Wellington (summer)'),
    zone('LINT', '+14:00', 'Kiritimati'),
  ],
  // "Default" leaves the colours to the enterprise.
  UI_THEMES: [
    'Default',
    'Blue',
    { key: 'BURGANDY', text: 'Burgundy' },
    'Cerulean',
    'Chamoisee',
    'Hunter green',
    'Light cyan',
    'Light brown',
    'Purple heart',
    'Verdigris',
    'Calvento',
    'Dark',
  ],
});

/** For a number that nobody can call. */
export const NOT_A_PHONE = 'COMMON_VALIDATION_MESSAGES.VALID_MOBILE_NUMBER';

/** Its digits, behind a plus sign if there is one, without what people put between them: "+44 (0)20 7946-0018". */
export const plainPhone = (written: string): string =>
  written
    .trim()
    .replace(/^(\+[\d\s]+)\(0\)/, '$1')
    .replace(/[\s().\-\u2010-\u2015/]/g, '');

/** Of 5 to 15 digits. One whose country's code has a field of its own is `local`, and takes no plus sign. */
export const isPhoneNumber = (written: string, local = false): boolean =>
  (local ? /^\d{5,15}$/ : /^\+?\d{5,15}$/).test(plainPhone(written));

import { createCipheriv, createDecipheriv, createHash, randomBytes, timingSafeEqual } from 'node:crypto';

/** Fixed by the gateway's protocol. */
const IV = '@@@@&&&&####$$$$';
const SALT_LENGTH = 4;

const salted = (text: string, salt: string) => createHash('sha256').update(`${text}|${salt}`).digest('hex') + salt;

/** What is signed of a form: its values in the order of their keys. */
export const formText = (fields: Readonly<Record<string, unknown>>): string =>
  Object.keys(fields)
    .filter((key) => key !== 'CHECKSUMHASH')
    .sort()
    .map((key) => String(fields[key] ?? ''))
    .join('|');

export function checksumOf(text: string, key: string, salt = randomBytes(3).toString('base64')): string {
  const cipher = createCipheriv('aes-128-cbc', key, IV);
  return Buffer.concat([cipher.update(salted(text, salt)), cipher.final()]).toString('base64');
}

export function isChecksumOf(text: string, key: string, checksum: unknown): boolean {
  try {
    const decipher = createDecipheriv('aes-128-cbc', key, IV);
    const found = Buffer.concat([decipher.update(String(checksum), 'base64'), decipher.final()]);
    return timingSafeEqual(found, Buffer.from(salted(text, found.subarray(-SALT_LENGTH).toString())));
  } catch {
    // Another key leaves bad padding or another length.
    return false;
  }
}

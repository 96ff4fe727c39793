import {
  createCipheriv,
  createDecipheriv,
  createHash,
  createHmac,
  randomBytes,
  scrypt,
  timingSafeEqual,
} from 'node:crypto';
import { promisify } from 'node:util';

const derive = promisify(scrypt) as (password: string, salt: Buffer, length: number) => Promise<Buffer>;

export const newToken = () => randomBytes(32).toString('base64url');
/** Tokens and codes are stored only as this hash. */
export const fingerprint = (token: string) => createHash('sha256').update(token).digest('base64url');

export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16);
  return `${salt.toString('base64url')}.${(await derive(password.normalize('NFKC'), salt, 32)).toString('base64url')}`;
}

/** Takes the same time whether or not there is a hash to compare with. */
export async function passwordMatches(password: string, hash: string | undefined): Promise<boolean> {
  const [salt = '', expected = ''] = (hash ?? '.').split('.');
  const found = await derive(password.normalize('NFKC'), Buffer.from(salt || 'none', 'base64url'), 32);
  const wanted = Buffer.from(expected, 'base64url');
  return wanted.length === found.length && timingSafeEqual(wanted, found);
}

const part = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');

/** A JSON Web Token, signed with the server's own key. */
export function signClaims(claims: object, key: string): string {
  const head = `${part({ alg: 'HS256', typ: 'JWT' })}.${part(claims)}`;
  return `${head}.${createHmac('sha256', key).update(head).digest('base64url')}`;
}

const SEALED = 'sealed:';
const keyFrom = (key: string) => createHash('sha256').update(`seal ${key}`).digest();

/** Encrypts a value that only this server may read again. */
export function seal(text: string, key: string): string {
  if (!text || text.startsWith(SEALED)) return text;
  const nonce = randomBytes(12);
  const cipher = createCipheriv('aes-256-gcm', keyFrom(key), nonce);
  const data = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()]);
  return SEALED + Buffer.concat([nonce, cipher.getAuthTag(), data]).toString('base64url');
}

export function unseal(text: string, key: string): string {
  if (!text.startsWith(SEALED)) return text;
  const bytes = Buffer.from(text.slice(SEALED.length), 'base64url');
  const decipher = createDecipheriv('aes-256-gcm', keyFrom(key), bytes.subarray(0, 12));
  decipher.setAuthTag(bytes.subarray(12, 28));
  return decipher.update(bytes.subarray(28), undefined, 'utf8') + decipher.final('utf8');
}

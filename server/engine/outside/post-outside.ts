import { lookup } from 'node:dns';
import { request as httpRequest, type IncomingMessage, type OutgoingHttpHeaders } from 'node:http';
import { request as httpsRequest } from 'node:https';
import { BlockList, isIP, type LookupFunction } from 'node:net';
import { readContent } from '../http/read-content.ts';

const LARGEST_REPLY = 256 * 1024;
const LONGEST_ADDRESS = 2000;

const NOT_PUBLIC = new BlockList();
for (const range of [
  '0.0.0.0/8',
  '10.0.0.0/8',
  '100.64.0.0/10',
  '127.0.0.0/8',
  '169.254.0.0/16',
  '172.16.0.0/12',
  '192.0.0.0/24',
  '192.168.0.0/16',
  '198.18.0.0/15',
  '224.0.0.0/3',
  '::/127',
  'fc00::/7',
  'fe80::/10',
  'ff00::/8',
]) {
  const [address, bits] = range.split('/') as [string, string];
  NOT_PUBLIC.addSubnet(address, Number(bits), isIP(address) === 6 ? 'ipv6' : 'ipv4');
}

const refused = (origin: string) => new Error(`The address is not public: ${origin}`);

/** Judges the addresses that are connected to, so that a name can't change between a check and its use. */
export const publicLookup: LookupFunction = (host, options, done) =>
  lookup(host, { ...options, all: true }, (error, found) => {
    if (error) return done(error, []);
    if (found.some(({ address, family }) => NOT_PUBLIC.check(address, family === 6 ? 'ipv6' : 'ipv4')))
      return done(refused(host), []);
    return options.all ? done(null, found) : done(null, found[0]!.address, found[0]!.family);
  });

/** Whether the server may call an address, as far as it shows without looking up its host. */
export function mayCall(address: string, trusted: readonly string[]): boolean {
  const url = address.length <= LONGEST_ADDRESS && URL.parse(address);
  if (!url) return false;
  if (trusted.includes(url.origin)) return true;
  return (
    url.protocol === 'https:' && !isIP(url.hostname.replace(/[[\]]/g, '')) && !/(^|\.)localhost\.?$/.test(url.hostname)
  );
}

/**
 * Posts to an address that a person has given: to a public https host, or to an origin that the server's settings name.
 * Redirects are not followed, and a reply has a limit.
 */
export async function postOutside(
  address: string,
  trusted: readonly string[],
  request: { readonly headers: OutgoingHttpHeaders; readonly body: string | Buffer | null; readonly timeout: number },
): Promise<{ readonly status: number; readonly body: Buffer }> {
  const url = new URL(address);
  if (!mayCall(address, trusted)) throw refused(url.origin);
  const { headers, body, timeout } = request;
  const options = { method: 'POST', headers, signal: AbortSignal.timeout(timeout) };
  const reply = await new Promise<IncomingMessage>((resolve, reject) =>
    (url.protocol === 'https:' ? httpsRequest : httpRequest)(
      url,
      trusted.includes(url.origin) ? options : { ...options, lookup: publicLookup },
      resolve,
    )
      .on('error', reject)
      .end(body),
  );
  return { status: reply.statusCode ?? 0, body: await readContent(reply, LARGEST_REPLY) };
}

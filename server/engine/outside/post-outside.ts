import { lookup } from 'node:dns';
import { request as httpRequest, type IncomingMessage, type OutgoingHttpHeaders } from 'node:http';
import { request as httpsRequest } from 'node:https';
import { BlockList, isIP, type LookupFunction } from 'node:net';
import { readContent } from '../http/read-content.ts';

const LARGEST_REPLY = 256 * 1024;
const LONGEST_ADDRESS = 2000;

const NOT_PUBLIC_IPV4 = [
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
];
const NOT_PUBLIC_IPV6 = ['::/96', '64:ff9b:1::/48', 'fc00::/7', 'fe80::/10', 'fec0::/10', 'ff00::/8'];

const NOT_PUBLIC = new BlockList();
for (const range of NOT_PUBLIC_IPV6) {
  const [address, bits] = range.split('/') as [string, string];
  NOT_PUBLIC.addSubnet(address, Number(bits), 'ipv6');
}
for (const range of NOT_PUBLIC_IPV4) {
  const [address, bits] = range.split('/') as [string, string];
  const hex = Buffer.from(address.split('.').map(Number)).toString('hex');
  NOT_PUBLIC.addSubnet(address, Number(bits), 'ipv4');
  // Gateways forward these to the IPv4 address that they hold: NAT64 (RFC 6052) and 6to4 (RFC 3056).
  NOT_PUBLIC.addSubnet(`64:ff9b::${address}`, 96 + Number(bits), 'ipv6');
  NOT_PUBLIC.addSubnet(`2002:${hex.slice(0, 4)}:${hex.slice(4)}::`, 16 + Number(bits), 'ipv6');
}

/** Whether an address that a name has led to is one of the internet, not of this machine or its network. */
export const isPublic = (address: string): boolean => !NOT_PUBLIC.check(address, isIP(address) === 6 ? 'ipv6' : 'ipv4');

const refused = (origin: string) => new Error(`The address is not public: ${origin}`);

/** Judges the addresses that are connected to, so that a name can't change between a check and its use. */
export const publicLookup: LookupFunction = (host, options, done) =>
  lookup(host, { ...options, all: true }, (error, found) => {
    if (error) return done(error, []);
    if (!found.every(({ address }) => isPublic(address))) return done(refused(host), []);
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

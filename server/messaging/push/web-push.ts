import { createECDH, createHmac } from 'node:crypto';
import { lookup } from 'node:dns';
import { request as httpRequest } from 'node:http';
import { request as httpsRequest } from 'node:https';
import { BlockList, isIP, type LookupFunction } from 'node:net';
import { generateRequestDetails } from 'web-push';
import { dropSubscription, type PushSubscription } from '../../admin/users/push-tokens.ts';
import type { Server } from '../../engine/server.ts';

const TIMEOUT_MS = 10_000;
const GONE = [404, 410];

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

/** Judges the addresses that are connected to, so that a name can't change between a check and its use. */
const publicLookup: LookupFunction = (host, options, done) =>
  lookup(host, { ...options, all: true }, (error, found) => {
    if (error) return done(error, []);
    if (found.some(({ address, family }) => NOT_PUBLIC.check(address, family === 6 ? 'ipv6' : 'ipv4')))
      return done(new Error('The push endpoint is not public'), []);
    return options.all ? done(null, found) : done(null, found[0]!.address, found[0]!.family);
  });

/** Derived from the key that the first start makes, so they stay the same and need no storage. */
export function vapidKeys({ signingKey }: Pick<Server, 'signingKey'>) {
  const privateKey = createHmac('sha256', signingKey).update('web push').digest();
  const pair = createECDH('prime256v1');
  pair.setPrivateKey(privateKey);
  return { publicKey: pair.getPublicKey('base64url'), privateKey: privateKey.toString('base64url') };
}

/** Endpoints come from browsers: the server posts only to public https hosts and to those that its settings name. */
export async function sendPush(server: Server, to: PushSubscription, message: object, seconds: number): Promise<void> {
  const { publicUrl, pushOrigins } = server.settings;
  const url = new URL(to.endpoint);
  const isTrusted = pushOrigins.includes(url.origin);
  // An address in place of a name is not looked up.
  if (!isTrusted && (url.protocol !== 'https:' || isIP(url.hostname.replace(/[[\]]/g, ''))))
    throw new Error('The push endpoint is not public');
  const subject = publicUrl.startsWith('https:') ? publicUrl : `mailto:no-reply@${new URL(publicUrl).hostname}`;
  const { headers, body } = generateRequestDetails(to, JSON.stringify(message), {
    vapidDetails: { subject, ...vapidKeys(server) },
    TTL: seconds,
    urgency: 'high',
  });
  const options = { method: 'POST', headers, signal: AbortSignal.timeout(TIMEOUT_MS) };
  const status = await new Promise<number>((resolve, reject) =>
    (url.protocol === 'https:' ? httpsRequest : httpRequest)(
      url,
      isTrusted ? options : { ...options, lookup: publicLookup },
      (reply) => resolve(reply.resume().statusCode ?? 0),
    )
      .on('error', reject)
      .end(body),
  );
  if (GONE.includes(status)) await server.write(server.itself, (work) => dropSubscription(work, to.endpoint));
  else if (status >= 300) throw new Error(`The push service answered ${status}`);
}

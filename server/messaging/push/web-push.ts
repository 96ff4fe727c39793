import { createECDH, createHmac } from 'node:crypto';
import { generateRequestDetails } from 'web-push';
import { dropSubscription, type PushSubscription } from '../../admin/users/push-tokens.ts';
import { postOutside } from '../../engine/outside/post-outside.ts';
import type { Server } from '../../engine/server.ts';

const TIMEOUT_MS = 10_000;
const GONE = [404, 410];

/** Derived from the key that the first start makes, so they stay the same and need no storage. */
export function vapidKeys({ signingKey }: Pick<Server, 'signingKey'>) {
  const privateKey = createHmac('sha256', signingKey).update('web push').digest();
  const pair = createECDH('prime256v1');
  pair.setPrivateKey(privateKey);
  return { publicKey: pair.getPublicKey('base64url'), privateKey: privateKey.toString('base64url') };
}

/** Endpoints come from browsers. */
export async function sendPush(server: Server, to: PushSubscription, message: object, seconds: number): Promise<void> {
  const { publicUrl, pushOrigins } = server.settings;
  const subject = publicUrl.startsWith('https:') ? publicUrl : `mailto:no-reply@${new URL(publicUrl).hostname}`;
  const { headers, body } = generateRequestDetails(to, JSON.stringify(message), {
    vapidDetails: { subject, ...vapidKeys(server) },
    TTL: seconds,
    urgency: 'high',
  });
  const { status } = await postOutside(to.endpoint, pushOrigins, { headers, body, timeout: TIMEOUT_MS });
  if (GONE.includes(status)) await server.write(server.itself, (work) => dropSubscription(work, to.endpoint));
  else if (status >= 300) throw new Error(`The push service answered ${status}`);
}

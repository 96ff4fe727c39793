import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { createContext, runInContext } from 'node:vm';
import { callConstantsEnum } from '../../../domain/constants/calls.ts';
import type { Settings } from '../settings.ts';

/** Tells the app about its installation. */
export const ENVIRONMENT_SCRIPT = 'env.js';
/** What the server adds to that script. */
export const installationOf = ({ demoContent, smtpUrl }: Pick<Settings, 'demoContent' | 'smtpUrl'>) => ({
  is_live: !demoContent,
  sends_mails: !!smtpUrl,
});
/** Shows what a social medium's script embeds. That runs here and nowhere else, without an origin of its own. */
export const SOCIAL_FEED = 'social-feed.html';
export const SOCIAL_FEED_POLICY = "sandbox allow-scripts allow-popups; frame-ancestors 'self'";

interface Environment {
  readonly instances?: Readonly<Record<string, object>>;
  readonly map?: object;
  readonly chat_bot?: { readonly script?: string };
}

/** Operators edit the script by hand, so it is run rather than searched. */
function environmentIn(script: string, publicUrl: string): Environment {
  const { origin, href } = new URL(publicUrl);
  const window: { __env?: Environment } = {};
  runInContext(script, createContext({ window, location: { origin, href } }), { timeout: 100 });
  return window.__env ?? {};
}

const textsIn = (value: unknown): string[] =>
  typeof value === 'string'
    ? [value]
    : value !== null && typeof value === 'object'
      ? Object.values(value).flatMap(textsIn)
      : [];

/** The origins among some texts. A map's address may leave its server open: `https://{s}.tile.example.org/`. */
const originsIn = (value: unknown): string[] =>
  textsIn(value).flatMap(
    (text) => /^(?:https?|wss?):\/\/[\w.*:-]+/.exec(text.replace(/^(\w+:\/\/)\{\w+\}/, '$1*')) ?? [],
  );

/**
 * What the app's own pages may load. Scripts come from the server and from the services that its operator has named:
 * markup from data can show pictures, films and frames from elsewhere, but run nothing.
 */
function policyFor({ calls, paymentOrigins }: Settings, { instances, map, chat_bot }: Environment): string {
  const conferences = [callConstantsEnum.COMMON_DOMAINE, ...calls.conferenceDomains].map(
    (domain) => `https://${domain}`,
  );
  // Secure ones are allowed anyway.
  const plain = originsIn([instances, map]).filter((origin) => origin.startsWith('http:'));
  const directives: Readonly<Record<string, readonly string[]>> = {
    'default-src': ["'self'"],
    'script-src': ["'self'", "'wasm-unsafe-eval'", ...conferences, ...originsIn(chat_bot?.script)],
    'style-src': ["'self'", "'unsafe-inline'", 'https:'],
    'font-src': ["'self'", 'data:', 'https:'],
    'img-src': ['*', 'data:', 'blob:'],
    'media-src': ['*', 'data:', 'blob:'],
    'connect-src': [
      "'self'",
      'https:',
      'wss:',
      'data:',
      'blob:',
      ...plain,
      ...plain.map((origin) => `ws${origin.slice(4)}`),
    ],
    'frame-src': ["'self'", 'https:', 'blob:', ...plain],
    'worker-src': ["'self'", 'blob:'],
    'form-action': ["'self'", 'https:', ...paymentOrigins],
    'frame-ancestors': ["'self'"],
    'base-uri': ["'self'"],
    'object-src': ["'none'"],
  };
  return Object.entries(directives)
    .map(([name, sources]) => `${name} ${[...new Set(sources)].join(' ')}`)
    .join('; ');
}

/** The policy as the environment script now asks for it. */
export function pagePolicy(settings: Settings, log: (where: string, error: unknown) => void): () => Promise<string> {
  let known: { readonly script: string; readonly policy: string } | undefined;
  return async () => {
    const script = await readFile(join(settings.clientFolder, ENVIRONMENT_SCRIPT), 'utf8').catch(() => '');
    if (known?.script === script) return known.policy;
    let environment: Environment = {};
    try {
      environment = environmentIn(script, settings.publicUrl);
    } catch (error) {
      log(ENVIRONMENT_SCRIPT, error);
    }
    return (known = { script, policy: policyFor(settings, environment) }).policy;
  };
}

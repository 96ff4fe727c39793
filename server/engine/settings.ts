import { resolve } from 'node:path';
import { StartRefused } from './start-refused.ts';

/** How this server was started. Everything comes from the environment; the defaults suit a person trying it out. */
export interface Settings {
  readonly port: number;
  /** The address to listen on: this machine only, unless told otherwise. */
  readonly host: string;
  readonly dataFolder: string;
  /** The built client. */
  readonly clientFolder: string;
  readonly databaseUrl?: string;
  readonly demoPassword?: string;
  readonly demoContent: boolean;
  /** The platform's first administrator, made when there is none. */
  readonly administrator?: { readonly account: string; readonly email: string; readonly password: string };
  /** The addresses and ranges of the proxies whose "X-Forwarded-" headers are believed, separated by commas. */
  readonly trustedProxies?: string;
  /** The address that links in mails start from. */
  readonly publicUrl: string;
  /** Where mails go out; without it they stay in the outbox folder. */
  readonly smtpUrl?: string;
  readonly mailSender: string;
  readonly calls: {
    readonly stunUrls: readonly string[];
    readonly turnUrls: readonly string[];
    readonly turnSecret: string;
    /** What a self-hosted conference service knows this server by. */
    readonly conferenceAppId: string;
    readonly conferenceSecret?: string;
    /** The conference services that enterprises may name, besides the hosted one. */
    readonly conferenceDomains: readonly string[];
  };
  /** Push services that are reached although they are not public https hosts. */
  readonly pushOrigins: readonly string[];
  /** The same for payment gateways. */
  readonly paymentOrigins: readonly string[];
}

const entriesOf = (text = '') => text.split(/[\s,]+/).filter(Boolean);

export function settingsFrom(env: NodeJS.ProcessEnv): Settings {
  const port = Number(env['PORT'] ?? 8100);
  if (!Number.isInteger(port) || port < 0 || port > 65535)
    throw new StartRefused(`PORT is not a port number: ${env['PORT']}`);
  const host = env['HOST'] || '127.0.0.1';
  const { ADMIN_EMAIL: email, ADMIN_PASSWORD: password } = env;
  if (!email !== !password) throw new StartRefused('ADMIN_EMAIL and ADMIN_PASSWORD are needed together.');
  if (env['TURN_URLS'] && !env['TURN_SECRET']) throw new StartRefused('TURN_URLS needs TURN_SECRET.');
  return {
    port,
    host,
    dataFolder: resolve(env['DATA_DIR'] || 'data'),
    clientFolder: resolve(env['CLIENT_DIR'] || 'dist/app/browser'),
    databaseUrl: env['DATABASE_URL'] || undefined,
    demoPassword: env['DEMO_PASSWORD'] || undefined,
    demoContent: env['DEMO_CONTENT'] !== 'off',
    administrator:
      email && password ? { account: env['ADMIN_ACCOUNT']?.trim() || 'admin', email, password } : undefined,
    trustedProxies: env['TRUST_PROXY'] || undefined,
    publicUrl: (env['PUBLIC_URL'] || `http://localhost:${port}`).replace(/\/*$/, '/'),
    smtpUrl: env['SMTP_URL'] || undefined,
    mailSender: env['MAIL_SENDER'] || 'no-reply@localhost',
    calls: {
      stunUrls: entriesOf(env['STUN_URLS']),
      turnUrls: entriesOf(env['TURN_URLS']),
      turnSecret: env['TURN_SECRET'] ?? '',
      conferenceAppId: env['CONFERENCE_APP_ID'] || 'tavrin',
      conferenceDomains: entriesOf(env['CONFERENCE_DOMAINS']?.toLowerCase()),
      conferenceSecret: env['CONFERENCE_SECRET'] || undefined,
    },
    pushOrigins: entriesOf(env['PUSH_ORIGINS']),
    paymentOrigins: entriesOf(env['PAYMENT_ORIGINS']),
  };
}

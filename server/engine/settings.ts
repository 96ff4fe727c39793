import { resolve } from 'node:path';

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
  /** The address that links in mails start from. */
  readonly publicUrl: string;
  /** Where mails go out; without it they stay in the outbox folder. */
  readonly smtpUrl?: string;
  readonly mailSender: string;
}

export function settingsFrom(env: NodeJS.ProcessEnv): Settings {
  const port = Number(env['PORT'] ?? 8100);
  if (!Number.isInteger(port) || port < 0 || port > 65535) throw new Error(`PORT is not a port number: ${env['PORT']}`);
  const host = env['HOST'] || '127.0.0.1';
  return {
    port,
    host,
    dataFolder: resolve(env['DATA_DIR'] || 'data'),
    clientFolder: resolve(env['CLIENT_DIR'] || 'dist/app/browser'),
    databaseUrl: env['DATABASE_URL'] || undefined,
    demoPassword: env['DEMO_PASSWORD'] || undefined,
    demoContent: env['DEMO_CONTENT'] !== 'off',
    publicUrl: (env['PUBLIC_URL'] || `http://localhost:${port}`).replace(/\/*$/, '/'),
    smtpUrl: env['SMTP_URL'] || undefined,
    mailSender: env['MAIL_SENDER'] || 'no-reply@localhost',
  };
}

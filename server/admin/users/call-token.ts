import { signClaims } from '../../engine/session/secrets.ts';
import type { Work } from '../../engine/work.ts';

const LIFETIME_SECONDS = 24 * 3600;

/** Lets a person join calls: a signed token that names them. */
export const callToken = (work: Work, profileId: number, name: string): string =>
  signClaims(
    { sub: String(profileId), name, aud: 'calls', exp: Math.floor(work.now.getTime() / 1000) + LIFETIME_SECONDS },
    work.server.signingKey,
  );

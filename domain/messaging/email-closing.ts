import { escapeMarkup } from '../records/phone-list-lines.ts';

const ROOM_TO_WRITE = '<div><br></div>'.repeat(4);

/** What a new e-mail starts with. The signature is markup, and loses its own greeting. */
export const emailClosing = (greeting: string, userName: string, enterpriseName: string, signature: string): string =>
  `${ROOM_TO_WRITE}${greeting}, <br> <b>${escapeMarkup(userName)}</b><br> <b>${escapeMarkup(enterpriseName)}</b><br>${signature.replaceAll('With regards ', '')}`;

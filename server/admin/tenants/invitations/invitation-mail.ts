import { escapeMarkup } from '../../../../domain/records/phone-list-lines.ts';
import type { Mail } from '../../../engine/mail/mailer.ts';

export interface Invitation {
  readonly host: string;
  readonly guest: string;
  /** The name of the record that the guest is invited to. */
  readonly occasion: string;
  readonly isRegistered: boolean;
}

export function invitationMail(
  to: string,
  { host, guest, occasion, isRegistered }: Invitation,
  publicUrl: string,
): Mail {
  const [action, link] = isRegistered
    ? ['Sign in', `${publicUrl}login`]
    : ['Register your organisation', `${publicUrl}enterpriseregister`];
  const invites = `${host} invites ${guest} to take part in ${occasion}.`;
  return {
    to,
    subject: `Invitation to ${occasion}`,
    text: `${invites}\n\n${action}: ${link}`,
    html: `<p>${escapeMarkup(invites)}</p><p><a href="${escapeMarkup(link)}">${action}</a></p>`,
  };
}

import { escapeMarkup } from '../../../../domain/records/phone-list-lines.ts';
import type { Mail } from '../../../engine/mail/mailer.ts';

export interface Invitation {
  readonly host: string;
  readonly guest: string;
  /** The name of the record that the guest is invited to. */
  readonly occasion: string;
  readonly isRegistered: boolean;
  /** The host's office, which takes the answer. */
  readonly replyTo?: string;
}

export function invitationMail(
  to: string,
  { host, guest, occasion, isRegistered, replyTo }: Invitation,
  publicUrl: string,
): Mail {
  const [action, link] = isRegistered
    ? ['Sign in', `${publicUrl}login`]
    : ['Register your organisation', `${publicUrl}enterpriseregister`];
  const invites = `${host} invites ${guest} to take part in ${occasion}.`;
  const answer = replyTo ? `Reply to this mail to tell ${host} whether you will take part.` : '';
  return {
    to,
    subject: `Invitation to ${occasion}`,
    replyTo,
    text: [invites, answer, `${action}: ${link}`].filter(Boolean).join('\n\n'),
    html: `<p>${escapeMarkup(invites)}</p><p>${escapeMarkup(answer)}</p><p><a href="${escapeMarkup(link)}">${action}</a></p>`,
  };
}

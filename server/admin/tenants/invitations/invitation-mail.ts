import { DEFAULT_LANGUAGE } from '../../../../domain/admin/config/languages.ts';
import { escapeMarkup } from '../../../../domain/records/phone-list-lines.ts';
import type { Mail } from '../../../engine/mail/mailer.ts';

export interface Invitation {
  readonly host: string;
  readonly guest: string;
  /** The name of the record that the guest is invited to. */
  readonly occasion: string;
  readonly isRegistered: boolean;
  /** The host's office, which takes the answer, or else the person who invites. */
  readonly replyTo?: string;
  readonly language?: string;
}

interface Words {
  readonly signIn: string;
  readonly register: string;
  readonly subject: string;
  readonly invites: string;
  readonly answer: string;
}

const WORDS: Readonly<Record<string, (invitation: Invitation) => Words>> = {
  en: ({ host, guest, occasion }) => ({
    signIn: 'Sign in',
    register: 'Register your organisation',
    subject: `Invitation to ${occasion}`,
    invites: `${host} invites ${guest} to take part in ${occasion}.`,
    answer: `Reply to this mail to tell ${host} whether you will take part.`,
  }),
  hd: ({ host, guest, occasion }) => ({
    signIn: 'लॉग इन करें',
    register: 'अपनी संस्था पंजीकृत करें',
    subject: `${occasion} का आमंत्रण`,
    invites: `${host} की ओर से ${guest} को ${occasion} में भाग लेने का आमंत्रण है।`,
    answer: `आप भाग लेंगे या नहीं, यह ${host} को बताने के लिए इस ईमेल का जवाब दें।`,
  }),
  sp: ({ host, guest, occasion }) => ({
    signIn: 'Iniciar sesión',
    register: 'Inscribe tu entidad',
    subject: `Invitación a ${occasion}`,
    invites: `${host} invita a ${guest} a participar en ${occasion}.`,
    answer: `Responde a este correo para decir a ${host} si vas a participar.`,
  }),
  te: ({ host, guest, occasion }) => ({
    signIn: 'లాగిన్ చేయండి',
    register: 'మీ సంస్థను నమోదు చేయండి',
    subject: `${occasion}కు ఆహ్వానం`,
    invites: `${occasion}లో పాల్గొనడానికి ${host} ${guest}ను ఆహ్వానిస్తోంది.`,
    answer: `మీరు పాల్గొంటారో లేదో ${host}కు తెలపడానికి ఈ ఇమెయిల్‌కు ప్రత్యుత్తరం ఇవ్వండి.`,
  }),
};

export function invitationMail(to: string, invitation: Invitation, publicUrl: string): Mail {
  const { isRegistered, replyTo, language = DEFAULT_LANGUAGE } = invitation;
  const { signIn, register, subject, invites, ...words } = WORDS[language]!(invitation);
  const [action, link] = isRegistered ? [signIn, `${publicUrl}login`] : [register, `${publicUrl}enterpriseregister`];
  const answer = replyTo ? words.answer : '';
  return {
    to,
    subject,
    replyTo,
    text: [invites, answer, `${action}: ${link}`].filter(Boolean).join('\n\n'),
    html: `<p>${escapeMarkup(invites)}</p><p>${escapeMarkup(answer)}</p><p><a href="${escapeMarkup(link)}">${action}</a></p>`,
  };
}

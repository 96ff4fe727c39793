import { userAccount } from '../../domain/admin/users/user-account.ts';
import { linkInto } from '../../domain/notifications/enterprise-links.ts';
import { escapeMarkup } from '../../domain/records/phone-list-lines.ts';
import { accountIdOf } from '../engine/session/sessions.ts';
import type { Work } from '../engine/work.ts';
import type { Delivery, Person } from './deliver.ts';

const WORDS: Readonly<Record<string, { open: string; why: string }>> = {
  en: { open: 'Open it', why: 'You can switch these e-mails off in your notification settings.' },
  hd: { open: 'इसे खोलें', why: 'आप अपनी सूचना सेटिंग्स में ये ईमेल बंद कर सकते हैं।' },
  sp: { open: 'Abrir', why: 'Puedes desactivar estos correos en tus ajustes de notificaciones.' },
  te: { open: 'తెరవండి', why: 'ఈ ఇమెయిల్‌లను మీ నోటిఫికేషన్ సెట్టింగ్‌లలో ఆపవచ్చు.' },
};

/** In minutes: later, the notification is no news. */
const A_DAY = 24 * 60;

/** Sends after the commit, without holding up the reply. */
export async function mailNotification(
  work: Work,
  people: readonly Person[],
  { title, text, route }: Delivery,
  language: string,
  sender?: string,
): Promise<void> {
  if (!people.length) return;
  const { server, caller } = work;
  const accounts = await work.records.settled.find(userAccount, {
    path: '_id',
    is: people.map(accountIdOf),
  });
  const { open, why } = WORDS[language] ?? WORDS['en']!;
  const mailTo = (to: string, enterpriseId: number) => {
    const link = server.settings.publicUrl + linkInto(enterpriseId, route).slice(1);
    return {
      to,
      subject: sender ? `${sender}: ${title}` : title,
      text: `${text}\n\n${open}: ${link}\n\n${why}`,
      html: `<p>${escapeMarkup(text)}</p><p><a href="${escapeMarkup(link)}">${open}</a></p><p><small>${why}</small></p>`,
    };
  };
  work.afterCommit(() => {
    for (const { _id, email } of accounts) {
      const { enterprise } = people.find((one) => accountIdOf(one) === _id)!;
      if (email) server.mailer.post(mailTo(email, enterprise.enterprise_id), caller.profileId, A_DAY);
    }
  });
}

import { escapeMarkup } from '../../../domain/records/phone-list-lines.ts';
import type { UserAccount } from '../../../domain/admin/users/user-account.ts';
import type { Mail } from '../../engine/mail/mailer.ts';
import type { Work } from '../../engine/work.ts';
import { accountMailWords, type Occasion, type Words } from './account-mail-words.ts';
import { networkOf } from '../../engine/session/network.ts';
import { Tries } from './tries.ts';

interface Letter extends Occasion {
  readonly words: Words;
  readonly validity: string;
  readonly code: string;
  /** The address of a picture for the head of the mail. */
  readonly logo?: string;
  /** The account has no password yet. */
  readonly isFirst?: boolean;
}

/** The registrant controls these names and the recipient, so the mail must not carry their links or messages. */
const LIKE_A_LINK = /[:/]|\S\.[a-z]{2,}/i;
const LIKE_A_MESSAGE = /[\s:/]|^www\./i;

/** A mail with a one-time code and the way to the page that takes it. */
function compose(
  account: UserAccount,
  { words, subject, why, validity, code, logo, isFirst }: Letter,
  publicUrl: string,
): Mail {
  const link = `${publicUrl}forgotpassword/otpconfirm${isFirst ? '?first=true' : ''}`;
  const hello = words.hello(LIKE_A_LINK.test(account.f_name) ? '' : account.f_name);
  const name = LIKE_A_MESSAGE.test(account.user_account) ? '' : words.userName(account.user_account);
  return {
    to: account.email,
    subject,
    text: [hello, why, `${words.code}: ${code}`, `${validity} ${words.enter}: ${link}`, name, words.ignore]
      .filter(Boolean)
      .join('\n\n'),
    html: [
      logo && `<p><img src="${escapeMarkup(logo)}" alt="" height="56"></p>`,
      `<p>${escapeMarkup(hello)}</p><p>${escapeMarkup(why)}</p>`,
      `<p style="font-size:24px;letter-spacing:4px"><b>${code}</b></p>`,
      `<p>${validity} <a href="${escapeMarkup(link)}">${words.enter}</a>.</p>`,
      `<p>${escapeMarkup(name)}</p><p>${words.ignore}</p>`,
    ].join(''),
  };
}

const mails = new Tries('mail', 5, 15);
const mailsOfAll = new Tries('mail of all', 20, 15);

/** Rate-limits mails per recipient and per who asks for them, so that a stranger can't use up somebody's mails. */
export async function mayWriteTo(work: Work, email: string, ip?: string): Promise<boolean> {
  const { tx, now, caller } = work;
  const asked = `${email} ${ip === undefined ? `user ${caller.userId}` : networkOf(ip)}`;
  if ((await mails.spent(tx, asked, now)) || (await mailsOfAll.spent(tx, email, now))) return false;
  await mails.add(tx, asked, now);
  await mailsOfAll.add(tx, email, now);
  return true;
}

/** Not awaited: the response time must not reveal whether an account exists. */
function send(work: Work, account: UserAccount, letter: Letter, minutes: number): void {
  const { server, caller } = work;
  const mail = compose(account, letter, server.settings.publicUrl);
  work.afterCommit(() => server.mailer.post(mail, caller.profileId, minutes));
}

export function sendRecoveryMail(
  work: Work,
  account: UserAccount,
  language: string,
  code: string,
  minutes: number,
  logo?: string,
): void {
  const words = accountMailWords(language);
  send(work, account, { words, ...words.recovery, validity: words.minutes(minutes), code, logo }, minutes);
}

/** To somebody who has registered (`welcome`), or for whom an administrator has made an account (`invitation`). */
export function sendFirstMail(
  work: Work,
  account: UserAccount,
  occasion: 'welcome' | 'invitation',
  enterpriseName: string,
  language: string,
  code: string,
  hours: number,
): void {
  const words = accountMailWords(language);
  const letter = { words, ...words[occasion](enterpriseName), validity: words.hours(hours), code, isFirst: true };
  send(work, account, letter, hours * 60);
}

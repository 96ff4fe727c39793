import { configOption } from '../../../domain/admin/config/config-option.ts';
import { email } from '../../../domain/messaging/email.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { objectTypeOf } from '../../notifications/index.ts';
import { demoCommunity } from '../../social/index.ts';

const OFFICES = [
  {
    id: 1,
    author: 'ridge.admin',
    from: 'office@ridge.example.org',
    mails: [
      [
        'Basketball',
        'Bus times for the away game',
        'The bus leaves the main gate at 8:15 on Saturday. Bring both shirts and a packed lunch.',
        6,
      ],
      [
        "Parents' Circle",
        'Parents’ evening: book your slot',
        'Slots of ten minutes can be booked at the office until Friday.',
        3,
      ],
      [
        'Class of 2027',
        'Forms for the spring trip',
        'Please hand in the signed consent form by the end of the month.',
        0,
      ],
    ],
  },
  {
    id: 3,
    author: 'harbour.admin',
    from: 'office@harbour.example.org',
    mails: [
      [
        'Hall 3',
        'Crane inspection on Tuesday',
        'Bay 2 is closed from 7:00 to noon while the overhead crane is inspected.',
        4,
      ],
      ['Safety Committee', 'Agenda of the next meeting', 'We will go through the fire drill and the new gloves.', 0],
    ],
  },
] as const;

export default seed('emails', 32, async ({ work, addAll, enterprise, lookup, daysFromNow }) => {
  for (const { id, author, from, mails } of OFFICES) {
    const cast = await demoCommunity(work, id);
    const settings = await work.records.first(configOption, {
      all: [
        { path: 'enterprise.enterprise_id', is: id },
        { path: 'configoption_name', is: 'emailSettings' },
      ],
    });
    const subject = `Message from ${enterprise(id).enterprise_name}`;
    const emailConfigOptions = { from, subject, signature: 'The office is open on weekdays from 8:00 to 16:00.' };
    await work.records.update(configOption, settings!._id, { configoption_json: { emailConfigOptions } });
    await addAll(
      email,
      mails.map(([group, subject, text, sentDaysAgo]) => ({
        enterprise: enterprise(id),
        object: { object_type: objectTypeOf(work, 'GROUP'), object_id: cast.group(group)._id, object_name: group },
        from,
        subject,
        email_message: `<p>${text}</p><p>With regards,<br><b>${enterprise(id).enterprise_name}</b></p>`,
        email_status: lookup('EMAIL_STATUSES', sentDaysAgo ? 'SENT' : 'DRAFT'),
        ...(sentDaysAgo && { count_recipients: cast.members(group).length }),
        is_enabled: true,
        created_by: cast.author(author),
        createdAt: daysFromNow(-sentDaysAgo),
        updatedAt: daysFromNow(-sentDaysAgo),
      })),
    );
  }
});

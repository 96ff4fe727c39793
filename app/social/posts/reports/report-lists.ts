/*
 * Turns the reports stored inside a flagged post or person into a list of their own, shown on the
 * record's view. Nothing is requested from the server: `fetch` takes the parent record, reads its
 * reports as tuples and builds rows from them. The two lists at the end differ in the tuples they
 * read and in whether a date is shown.
 */
import { listedName } from '../../../../domain/records/person.ts';
import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { datetime } from '../../../../domain/records/fields.ts';
import { core, type RecordCore } from '../../../../domain/records/record-core.ts';
import type { LookupRef, StoredRecord } from '../../../../domain/records/references.ts';
import { flaggedPost } from '../../../../domain/social/posts/reports/flagged-post.ts';
import { flaggedUser } from '../../../../domain/social/posts/reports/flagged-user.ts';
import { LookupNames } from '../../../core/configuration/lookup-names.ts';
import { figure, text } from '../../../framework/columns/column.ts';
import { kind } from '../../../framework/kinds/kind.ts';
import { under } from '../../../framework/kinds/mount.ts';
import { nameOf } from '../comments/person-looks.ts';

interface ReportRow extends StoredRecord {
  userName: string;
  reason: string;
  flaggedDate: string;
}
/**
 * The common form to which both kinds of report are brought. The order counts, as `fetch` takes
 * the parts by position.
 */
type Report = readonly [userName: string, reason: LookupRef, time: string, messageText?: string];

/**
 * The columns that both lists share; the date is added for dated ones.
 */
const WHO_AND_WHY = [text('userName', 'COMMON_FIELDS.USER_NAME'), text('reason', 'COMMON_FIELDS.REASON')];

/** The reports that a flagged record holds, newest first, as a list on its view. */
function reportsOf<T extends StoredRecord>(flagged: RecordCore<T>, isDated: boolean, read: (record: T) => Report[]) {
  // A row has no address of its own, so it borrows path and page from the flagged record.
  const row = core<ReportRow>({
    path: flagged.path,
    page: flagged.page,
    display: 'userName',
    fields: { flaggedDate: datetime() },
  });
  // Mounted below the flagged record, whose `_id` fills `:parentId` in the address.
  return kind(row, {
    title: 'MODERATION.REPORTS',
    base: `/${flagged.path}/:parentId/reports`,
    parent: under(flagged, { key: '_id' }),
    fields: {},
    list: {
      columns: isDated ? [...WHO_AND_WHY, figure('flaggedDate', 'COMMON_FIELDS.DATE')] : WHO_AND_WHY,
      lines: ['userName', isDated ? ['reason', 'flaggedDate'] : 'reason'],
      async fetch({ parent }) {
        // Both are injected before anything is awaited, since the injection context is gone after
        // an `await`.
        const [names, texts] = [inject(LookupNames), inject(TranslateService)];
        const rows = read(parent as T).map(([userName, { lookup_id }, time, text], i) => {
          const why = names.lookupLanguageTranslations(lookup_id);
          // A report with a message text shows it together with the reason; without one, or with
          // an empty one, the reason stands alone.
          const reason = text ? (texts.instant('MODERATION.MESSAGE_REASON', { why, text }) as string) : why;
          // Reports have no id here, so they are numbered in stored order, before the list is
          // turned round: three reports appear with the ids 3, 2, 1.
          return { _id: i + 1, userName, reason, flaggedDate: time, createdAt: time, updatedAt: time };
        });
        // Nothing is sorted by time: newest first holds as long as the record keeps its reports
        // oldest first. `map` has made a new array, so turning it round leaves the record alone.
        return rows.reverse();
      },
    },
  });
}

export const reportsOfPost = reportsOf(flaggedPost, true, ({ postReports }) =>
  postReports.map((report) => [nameOf(report.post_flagged_by), report.post_flag_reason, report.createdAt]),
);

/**
 * Shown without a date, though each row still carries its time. A person can be reported for a
 * message, and its text then goes along as the fourth part.
 */
export const reportsOfUser = reportsOf(flaggedUser, false, ({ userReports }) =>
  userReports.map(({ user_flagged_by: by, user_flag_reason, createdAt, message_text }) => [
    listedName(by),
    user_flag_reason,
    createdAt,
    message_text,
  ]),
);

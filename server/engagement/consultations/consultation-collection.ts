import { isDeepStrictEqual } from 'node:util';
import { datetime, type FieldSpecs, type ValuesOf } from '../../../domain/records/fields.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import type { LookupType } from '../../../domain/constants/lookup-types.ts';
import type { PageKind } from '../../../domain/constants/pages.ts';
import type { RightsField } from '../../../domain/constants/rights.ts';
import {
  type Consultation,
  displayStatus,
  isOn,
  isOver,
  organizerIdOf,
  type Participation,
  takesAnswers,
  withCounted,
} from '../../../domain/engagement/consultations/consultation.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { AnyCore, CoreOf } from '../../../domain/records/record-core.ts';
import { lookupRef } from '../../admin/config/lookup-ref.ts';
import { given, notAllowed, notValid, ruleBroken } from '../../engine/http/refusal.ts';
import { action, type Action, type CollectionOptions, type Draft } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { AfterWrite, BeforeRemove, BeforeWrite, Filter, Present } from '../../engine/records/hooks.ts';
import { oversees, whereCallerIs, whereCallerOversees } from '../../engine/records/where-caller.ts';
import { inCircle, isGuest } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { notify, type Notice, withdraw } from '../../notifications/index.ts';
import { activeMemberIds, groupIdsOf, groupsClosedTo, named, personRows } from '../../social/index.ts';
import { addressableGroups, groupOptions, organizerOptions } from './audience.ts';

/** What sets surveys and polls apart on the server. */
export interface ConsultationKind {
  readonly core: CoreOf<Consultation>;
  readonly participations: CoreOf<Participation>;
  /** The page that notifications name. */
  readonly page: PageKind;
  readonly statuses: LookupType;
  readonly counter: string;
  /** The reply's flag that says whether the caller can still answer. */
  readonly flag: string;
  readonly invitation: Notice['text'];
}

const ALREADY_ANSWERED = 1210;
const NOT_OPEN = 1211;
export const changedMeanwhile = () => ruleBroken(1212, 'The choices have changed');

const CANCELLED = {
  en: '{name} has been cancelled',
  hd: '{name} रद्द कर दिया गया है',
  sp: '{name} se ha cancelado',
  te: '{name} రద్దయింది',
};

export const groupIdsIn = ({ group = [] }: Partial<Consultation>) => group.map(({ group_id }) => group_id);
const isAddressed = (one: Consultation, groupIds: number[]) => groupIdsIn(one).some((id) => groupIds.includes(id));
export const of = (is: number | number[]): Condition => ({ path: 'consultation_id', is });
export const by = (is: number): Condition => ({ path: 'created_by._id', is });
export const organizedBy = (is: number): Condition => ({ path: 'organizer.user_profile_id', is });

const addressedTo = (is: number[]): Condition => ({ path: 'group.group_id', is });

/** Fans run nothing, and whoever was put out of a group nothing there. */
async function whereCallerIsStillThere(work: Work): Promise<Condition> {
  const closed = await groupsClosedTo(work, work.caller.profileId);
  const isThere: Condition = { any: [addressedTo(await groupIdsOf(work)), { not: addressedTo(closed) }] };
  return { all: [whereCallerIs(work, 'members'), isThere] };
}

/** The groups' members see what is enabled; its organizer, its author and administrators who may edit all see it always. */
export async function visibleConsultations(work: Work, { page }: Pick<AnyCore, 'page'>): Promise<Condition> {
  const { profileId } = work.caller;
  const addressed: Condition[] = [addressedTo(await groupIdsOf(work)), { path: 'is_enabled', is: true }];
  const own: Condition[] = [{ any: [organizedBy(profileId), by(profileId)] }, await whereCallerIsStillThere(work)];
  const overseen = await whereCallerOversees(work, page!, 'EDIT');
  return { all: [{ path: 'is_deleted', is: false }, { any: [{ all: addressed }, { all: own }, overseen] }] };
}

async function answeredAmong({ participations }: ConsultationKind, ids: number[], { records, caller }: Work) {
  const own = await records.find(participations, { all: [of(ids), by(caller.profileId)] });
  return new Set(own.map(({ consultation_id }) => consultation_id));
}

/** Why the caller can't answer, if anything keeps them from it. */
async function hindrance(kind: ConsultationKind, one: Consultation, work: Work) {
  if (isGuest(work.caller) || !isAddressed(one, await groupIdsOf(work))) return notAllowed();
  if ((await answeredAmong(kind, [one._id], work)).size) return ruleBroken(ALREADY_ANSWERED, 'Answered already');
  return takesAnswers(one, work.now) ? undefined : ruleBroken(NOT_OPEN, 'Not open');
}

export const verifying = <T extends Consultation>(
  kind: ConsultationKind,
  reply: (may: boolean) => object,
): Action<T> => ({
  right: 'VIEW',
  run: async ({ work, record }) => reply(!(await hindrance(kind, given(record), work))),
});

/** Actions lock their record, so of two answers sent at once the second finds the first. */
export const answering = <T extends Consultation, Sent extends FieldSpecs>(
  kind: ConsultationKind,
  right: RightsField,
  takes: Sent,
  read: (one: T, values: ValuesOf<Sent>) => { fields: object; counted: number[] },
): Action<T> =>
  action({
    right,
    takes,
    async run({ work, record, values }) {
      const one = given(record);
      const refusal = await hindrance(kind, one, work);
      if (refusal) throw refusal;
      const { fields, counted } = read(one, values);
      const { _id, enterprise, tally } = one;
      await work.records.insert(kind.participations, {
        ...fields,
        enterprise,
        consultation_id: _id,
        organizer_id: organizerIdOf(one),
      });
      await work.records.recount(kind.core, _id, { tally: withCounted(tally, counted) });
      await withdraw(work, { page: kind.page, id: _id, to: [work.caller.profileId] });
      return work.records.get(kind.core, _id);
    },
  });

const audienceOf = (work: Work, one: Consultation) => activeMemberIds(work, groupIdsIn(one));

async function tell(
  kind: ConsultationKind,
  one: Consultation,
  work: Work,
  notice: Pick<Notice, 'type' | 'text' | 'isRepeated'>,
  to: readonly number[],
) {
  await notify(work, {
    ...notice,
    to,
    openersOf: kind.core.page,
    enterprise: one.enterprise,
    about: { page: kind.page, id: one._id, name: String(valueAt(one, kind.core.display)) },
    once: `${kind.core.path} ${one._id}`,
  });
}

const announcedTo = (kind: ConsultationKind, one: Consultation): readonly number[] =>
  one.announced_to ?? (one.is_announced || one.is_enabled || valueAt(one, kind.counter) ? groupIdsIn(one) : []);

/** Whoever had a mail before it was switched off finds it in the inbox again; its other people hear of it as news. */
async function announce(kind: ConsultationKind, one: Consultation, before: Consultation | undefined, work: Work) {
  const earlier = before ? announcedTo(kind, before) : [];
  if (earlier.length && isOver(one, work.now)) return;
  const answers = before ? await work.records.find(kind.participations, of(one._id)) : [];
  const answered = new Set(answers.map(({ created_by }) => created_by?._id));
  const asked = (await audienceOf(work, one)).filter((id) => !answered.has(id));
  const mailed = new Set(await activeMemberIds(work, earlier));
  for (const isRepeated of [true, false]) {
    const to = asked.filter((id) => mailed.has(id) === isRepeated);
    await tell(kind, one, work, { type: 'INVITATION', text: kind.invitation, isRepeated }, to);
  }
}

/** Whoever is asked from now on hears of it, and whoever is no longer asked has nothing left to answer. */
async function followAudience(kind: ConsultationKind, one: Consultation, before: Consultation, work: Work) {
  if (isDeepStrictEqual(new Set(groupIdsIn(one)), new Set(groupIdsIn(before)))) return;
  const [now, earlier] = [await audienceOf(work, one), await audienceOf(work, before)];
  await withdraw(work, { page: kind.page, id: one._id, to: earlier.filter((id) => !now.includes(id)) });
  if (!one.is_canceled && !isOver(one, work.now))
    await tell(
      kind,
      one,
      work,
      { type: 'INVITATION', text: kind.invitation },
      now.filter((id) => !earlier.includes(id)),
    );
}

/** Asked about one that the caller can see. */
export async function isRunByCaller(one: Consultation, work: Work, { page }: Pick<AnyCore, 'page'>): Promise<boolean> {
  const { caller } = work;
  const { enterprise_id } = one.enterprise;
  const organizes = organizerIdOf(one) === caller.profileId && inCircle(caller, 'members', enterprise_id);
  return organizes || oversees(work, enterprise_id, page!, 'EDIT');
}

async function checkAudience(draft: Draft<Consultation>, work: Work, before?: Consultation) {
  const whole = { ...before, ...draft } as Consultation;
  const enterpriseId = whole.enterprise.enterprise_id;
  const added = groupIdsIn(draft).filter((id) => !groupIdsIn(before ?? {}).includes(id));
  if ((await addressableGroups(work, enterpriseId, { path: '_id', is: added })).length < added.length)
    throw notAllowed('Not a group that the caller may address');
  const organizerId = organizerIdOf(whole);
  if (organizerId === work.caller.profileId || (before && organizerId === organizerIdOf(before))) return;
  if (before && !inCircle(work.caller, 'admins', enterpriseId)) throw notAllowed('Only administrators hand over');
  if (!(await activeMemberIds(work, groupIdsIn(whole))).includes(organizerId)) throw notValid('organizer');
}

/** All that the two collections have in common. */
export const consultationOptions = <T extends Consultation>(kind: ConsultationKind) =>
  ({
    defaults: () => ({ is_canceled: false, is_deleted: false, [kind.counter]: 0 }) as Partial<T>,
    sort: 'start_datetime$-1',
    visible: ({ work }) => visibleConsultations(work, kind.core),
    filters: { organized_by: ({ value: id, work: { caller } }: Filter) => organizedBy(Number(id) || caller.profileId) },
    async beforeWrite({ draft, work, before }: BeforeWrite<Consultation>) {
      if (!draft.organizer && (!before || 'organizer' in draft))
        draft.organizer = before?.organizer ?? named(work.caller.person);
      // Its status, too, can keep its groups from answering. Whoever enables it means both.
      if (draft.is_enabled && before && !before.is_enabled)
        draft.status ??= await lookupRef(work, kind.statuses, 'ACTIVE');
      if (!draft.status && (!before || 'status' in draft))
        draft.status = before?.status ?? (await lookupRef(work, kind.statuses, 'ACTIVE'));
      const whole = { ...before, ...draft, is_enabled: draft.is_enabled ?? before?.is_enabled ?? true } as Consultation;
      draft.announced_to = [
        ...new Set([...(before ? announcedTo(kind, before) : []), ...(isOn(whole) ? groupIdsIn(whole) : [])]),
      ];
      await checkAudience(draft, work, before);
    },
    async afterWrite({ record: one, work, before }: AfterWrite<Consultation>) {
      const wasOn = !!before && isOn(before);
      if (wasOn && isOn(one)) return followAudience(kind, one, before, work);
      if (wasOn === isOn(one)) return;
      // Those who were invited can't answer it now.
      if (wasOn) return withdraw(work, { page: kind.page, id: one._id });
      await announce(kind, one, before, work);
    },
    async beforeRemove({ record: { _id }, work: { records } }: BeforeRemove<Consultation>) {
      await records.removeAll(kind.participations, of(_id));
    },
    async present({ records: rows, work }: Present<Consultation>) {
      const groupIds = await groupIdsOf(work);
      const ids = rows.map(({ _id }) => _id);
      const answered = await answeredAmong(kind, ids, work);
      for (const row of rows) {
        const { f_name, l_name } = row.organizer;
        Object.assign(row, {
          organizer: { f_name, l_name, user_profile_id: { _id: organizerIdOf(row), f_name, l_name } },
          has_answered: answered.has(row._id),
          [kind.flag]: takesAnswers(row, work.now) && isAddressed(row, groupIds) && !answered.has(row._id),
          statusDisplay: displayStatus(row, work.now),
          enabled_status: row.is_enabled,
          canceled_status: !!row.is_canceled,
        });
      }
    },
    reads: {
      groups: { right: 'CREATE', openTo: 'members', run: ({ work, query }) => groupOptions(work, query) },
      organizers: { right: 'CREATE', openTo: 'members', run: ({ work, query }) => organizerOptions(work, query) },
    },
    actions: {
      cancel: {
        bodyFlag: 'is_canceled',
        async run({ work, record }) {
          const one = given(record);
          // There is nothing left to answer, for whoever calls it off either.
          await withdraw(work, { page: kind.page, id: one._id });
          if (isOn(one))
            await tell(kind, one, work, { type: 'CANCELLATION', text: CANCELLED }, await audienceOf(work, one));
          return work.records.update(kind.core, one._id, { is_canceled: true });
        },
      },
      extend: action({
        takes: { end_datetime: datetime({ required: true }) },
        run({ work, record, values }) {
          const { _id, start_datetime } = given(record);
          const end = new Date(values.end_datetime!);
          if (!(end >= new Date(start_datetime))) throw notValid('end_datetime');
          return work.records.update(kind.core, _id, { end_datetime: end.toISOString() });
        },
      }),
    },
  }) satisfies CollectionOptions<T>;

/** Responses and votes are made by the actions alone, and never change. */
export const participationOptions = {
  access: { write: 'nobody' },
  sort: 'createdAt$-1',
  async present({ records: rows, work }: Present<Participation>) {
    const ids = rows.map(({ created_by }) => created_by?._id ?? 0);
    const people = await personRows(await work.records.find(userProfile, { path: '_id', is: ids }), work);
    for (const row of rows) row.person = people.find(({ _id }) => _id === row.created_by?._id);
  },
} as const;

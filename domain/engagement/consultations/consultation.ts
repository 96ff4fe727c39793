import type { LookupType } from '../../constants/lookup-types.ts';
import type { RightsField } from '../../constants/rights.ts';
import { type Actor, isMe, isPrivileged } from '../../records/actor.ts';
import { type Criteria, future, past } from '../../records/criteria.ts';
import { datetime, flag, lookup, person, reference, text } from '../../records/fields.ts';
import { END_BEFORE_START, endsAfter } from '../../records/period-rules.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import type { GroupRef } from '../../social/groups/group-member.ts';
import type { PersonRow } from '../../social/groups/person-row.ts';

export type DisplayStatus = 'CANCELED' | 'NA' | 'IN_PROGRESS' | 'CLOSED' | 'YET_TO_START';

export interface Organizer {
  /** Stored as the id; replies carry the profile. */
  user_profile_id: number | { _id: number; f_name: string; l_name: string };
  f_name: string;
  l_name: string;
}

/** What surveys and polls share: an organizer asks the members of some groups, who answer once within a window. */
export interface Consultation extends TenantRecord {
  description?: string;
  organizer: Organizer;
  group: GroupRef[];
  start_datetime: string;
  end_datetime: string;
  status?: LookupRef;
  is_enabled: boolean;
  is_randomize: boolean;
  is_canceled?: boolean;
  is_deleted?: boolean;
  /** The groups that have had a mail of it, which happens once, however often it is switched off and on. */
  announced_to?: number[];
  /** Stands for all of its groups in records that don't name them. */
  is_announced?: boolean;
  /** How often each question, answer or option was chosen, by its id. */
  tally?: Record<string, number>;
  /** In replies. */
  has_answered?: boolean;
  statusDisplay?: DisplayStatus;
  enabled_status?: boolean;
  canceled_status?: boolean;
}

/** One person's response or vote. */
export interface Participation extends TenantRecord {
  consultation_id: number;
  organizer_id: number;
  /** In replies: who it was, with the address for those who may see it. */
  person?: PersonRow;
}

type Person = Pick<Actor, 'me' | 'ownProfileIds' | 'role'>;
type Standing = Person & Pick<Actor, 'now'>;
type Schedule = Pick<Consultation, 'is_canceled' | 'is_enabled' | 'start_datetime' | 'end_datetime'>;

export function displayStatus(one: Schedule, now: Date): DisplayStatus {
  if (one.is_canceled) return 'CANCELED';
  if (!one.is_enabled) return 'NA';
  if (now >= new Date(one.end_datetime)) return 'CLOSED';
  return now >= new Date(one.start_datetime) ? 'IN_PROGRESS' : 'YET_TO_START';
}

export const isInactive = ({ status }: Pick<Consultation, 'status'>) => status?.lookup_name === 'INACTIVE';
/** Whether its groups are asked: two switches can keep them from answering. */
export const isOn = (one: Pick<Consultation, 'is_enabled' | 'status'>) => one.is_enabled && !isInactive(one);
export const takesAnswers = (one: Consultation, now: Date) =>
  displayStatus(one, now) === 'IN_PROGRESS' && !isInactive(one);
export const isOver = (one: Schedule, now: Date) => !!one.is_canceled || now >= new Date(one.end_datetime);

export const organizerIdOf = ({ organizer: { user_profile_id: id } }: Pick<Consultation, 'organizer'>): number =>
  typeof id === 'object' ? id._id : id;

/** The organizer, unless they are a fan now, and those who may act for them. */
export const runs = (one: Consultation, actor: Person) =>
  (isMe(organizerIdOf(one), actor) && actor.role !== 'ENTERPRISE_EXTERNAL_USER') || isPrivileged(actor);

const whileItLasts = (one: Consultation, actor: Standing) => runs(one, actor) && !isOver(one, actor.now);
export const mayExtendConsultation = (one: Consultation, actor: Standing) =>
  runs(one, actor) && displayStatus(one, actor.now) === 'IN_PROGRESS';
/** Answers already given would lose their meaning. */
export const mayEditConsultation = (one: Consultation, actor: Standing, answers = 0) =>
  whileItLasts(one, actor) && !answers;
export const mayRemoveSurvey = (one: Consultation, actor: Standing) =>
  runs(one, actor) && displayStatus(one, actor.now) !== 'CLOSED';

export const withCounted = (tally: Consultation['tally'], ids: readonly number[]): Record<string, number> => ({
  ...tally,
  ...Object.fromEntries(ids.map((id) => [id, (tally?.[id] ?? 0) + 1])),
});

/** Five days. */
export const DEFAULT_WINDOW_MINUTES = 120 * 60;

export const consultationFields = (statuses: LookupType) => ({
  description: text({ max: 2000 }),
  group: reference('groups', { id: 'group_id', copy: ['group_name'], many: true, required: true }),
  organizer: person(),
  start_datetime: datetime({ required: true }),
  end_datetime: datetime({ required: true }),
  status: lookup(statuses),
  is_enabled: flag(true),
  is_randomize: flag(true),
});

/** The rule of the core, where `consultationRules` are those of its actions. */
export const consultationPeriod = endsAfter<Consultation>('start_datetime', 'end_datetime', { text: END_BEFORE_START });

export function consultationRules<T extends Consultation>(
  answers: (one: T) => number | undefined,
  cancel: RightsField,
) {
  return {
    EDIT: { when: (one: T, actor: Actor) => mayEditConsultation(one, actor, answers(one)) },
    ACTIVATE: { when: whileItLasts },
    INACTIVATE: { when: whileItLasts },
    cancel: { right: cancel, when: whileItLasts },
    extend: { right: 'EXTEND' as const, when: mayExtendConsultation },
  };
}

export const consultationTabs = {
  ACTIVE: { is_canceled: false, start_datetime: { not: future }, end_datetime: future },
  FUTURE: { is_canceled: false, start_datetime: future },
  CLOSED: [{ is_canceled: true }, { end_datetime: past }],
} as const satisfies Record<string, Criteria<Consultation>>;

export const CONSULTATION_INDEXES = [
  'group.group_id',
  'organizer.user_profile_id',
  'start_datetime',
  'end_datetime',
  'is_canceled',
  'is_deleted',
] as const;

export const participationCore = {
  display: 'created_by.f_name',
  search: ['created_by.f_name', 'created_by.l_name'],
  indexed: ['consultation_id', 'organizer_id'],
} as const;

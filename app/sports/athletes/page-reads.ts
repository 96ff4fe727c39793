import { computed, inject, resource } from '@angular/core';
import { paginationCountsEnum } from '../../../domain/constants/figures.ts';
import type { CoreOf } from '../../../domain/records/record-core.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { sportspeople, type SportspersonType } from '../../../domain/sports/athletes/sportsperson.ts';
import { sportsManager } from '../../../domain/sports/teams/sports-manager.ts';
import type { StarCard } from '../../../domain/sports/teams/squad-member.ts';
import { LoggerService } from '../../core/logger.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { QueryPart } from '../../core/rest/query-text.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import type { PageTitleItem } from '../../framework/header/page-header-items.ts';
import { GrowingList } from '../../framework/lists/growing-list.ts';
import { AthleteSports } from '../statistics/athlete-sports.ts';

// All of these need an injection context.

type Log = readonly [source: string, operation: string];

export const ACTIVE: QueryPart = ['status.lookup_name', 'ACTIVE'];
/** As the cards of athletes name them. */
export const BY_LAST_NAME: QueryPart = ['sort', 'l_name$1'];

export const viewTitle = (key: string, value?: string): PageTitleItem[] => [
  { key, value },
  { key: '', value: '-' },
  { key: 'COMMON_BUTTONS.BUTTON_VIEW' },
];

/** A resource whose failure is logged, and whose value is then undefined. */
export function reading<Params, T>(params: () => Params | undefined, load: (params: Params) => Promise<T>, log: Log) {
  const logger = inject(LoggerService);
  const read = resource({
    params,
    loader: (asked) =>
      load(asked.params as Params).catch((error: unknown) => {
        logger.setLoggerError(...log, error);
        throw error;
      }),
  });
  const value = computed(() => (read.hasValue() ? (read.value() as T) : undefined));
  return { value, error: read.error, isLoading: read.isLoading, reload: () => read.reload() };
}

export function readingRecord<T extends object>(core: CoreOf<T>, id: () => string | number | undefined, log: Log) {
  const records = inject(Collections).of(core);
  return reading(id, (one) => records.get(one, [], true), log);
}

/** An athlete or a coach, with those of their sports that the enterprise plays. */
export function readingStar(type: SportspersonType, id: () => string, log: Log) {
  const [people, sports, texts] = [
    inject(Collections).of(sportspeople[type]),
    inject(AthleteSports),
    inject(TextForms),
  ];
  const load = async (recordId: string) => {
    const person = await people.get(recordId, [], true);
    texts.setCurrentPageTitle(`${person.l_name}, ${person.f_name}`, recordId);
    return { ...person, playerName: texts.changeUserNameFormat(person), sportNameArray: await sports.of(person) };
  };
  return reading(id, load, log);
}

/** The top players that the selected enterprise has named for a sport. */
export function readingTopPlayers(sportId: () => number | undefined, log: Log) {
  const managers = inject(Collections).of(sportsManager);
  const { enterprise_id } = inject(RecordLookups).getSelcetedEnterpriseObj();
  const load = async (id: number) => {
    const [manager] = (
      await managers.list(
        [
          ['enterprise.enterprise_id', enterprise_id],
          ['sport_id', id],
        ],
        true,
      )
    ).rows;
    return (manager?.top_players ?? []).map(({ user_profile_id }) => user_profile_id as StarCard);
  };
  return reading(sportId, load, log);
}

interface Listing {
  /** Nothing is read while it is undefined. */
  readonly query: () => readonly QueryPart[] | undefined;
  /** The selected one by default. */
  readonly enterpriseId?: () => number | undefined;
  readonly limit?: number;
  readonly log: Log;
}

/** The records behind a tab of cards; `isShown` is the right to see them. */
export function listing<T extends StoredRecord>(core: CoreOf<T>, { query, enterpriseId, limit, log }: Listing) {
  const records = inject(Collections).of(core);
  const selected = inject(RecordLookups).getSelcetedEnterpriseObj().enterprise_id;
  const isShown = inject(RightsService).can(core.page!, 'VIEW');
  const read = (parts: readonly QueryPart[], page: number) =>
    records.list(
      [
        ['skip', page],
        ['limit', limit ?? paginationCountsEnum.VIEW_LIST_PER_PAGE_COUNT],
        ['enterprise.enterprise_id', enterpriseId?.() ?? selected],
        ...parts,
      ],
      true,
    );
  return Object.assign(
    new GrowingList({ params: () => (isShown ? query() : undefined), read, key: ({ _id }) => _id, log }),
    { isShown },
  );
}

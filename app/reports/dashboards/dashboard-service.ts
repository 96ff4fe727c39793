import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import type { Event } from '../../../domain/events/event.ts';
import { liveEvent } from '../../../domain/events/live/live-event.ts';
import { isSame, type WhistleTotals } from '../../../domain/health/boards/whistle-totals.ts';
import { wellnessElement, type WellnessElementRef, WHISTLES } from '../../../domain/health/wellness-element.ts';
import { wellnessTransaction } from '../../../domain/health/wellness-transaction.ts';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import type { Board } from '../../../domain/reports/dashboards/board.ts';
import { dashboard, type Dashboard } from '../../../domain/reports/dashboards/dashboard.ts';
import { widgetDefinition, type WidgetResult } from '../../../domain/reports/dashboards/widget-definition.ts';
import { LocalStorageUtils, storedObject } from '../../core/local-storage.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { QueryPart } from '../../core/rest/query-text.ts';
import { session } from '../../core/session/session.ts';
import { ParameterSources } from '../parameters/parameter-sources.ts';

type Id = number | string;
type Named = { ID: number; NAME: string };

export interface BoardPlace {
  readonly enterprise: EnterpriseRef;
  /** Cheers and whistles are booked against it. Without one, whistles stay on the device. */
  readonly event?: { readonly iot_event_id: number; readonly iot_event_name?: string };
}

const countsOf = (record?: { value?: unknown; secondary_value?: unknown }): WhistleTotals => ({
  value: Number(record?.value ?? 0),
  secondary_value: Number(record?.secondary_value ?? 0),
});

const of = (enterpriseId: Id): QueryPart => ['enterprise.enterprise_id', enterpriseId];

/** Dashboards, and what their pages and the live boards need beside them. Lists and forms use the kind's own client. */
@Injectable({ providedIn: 'root' })
export class DashboardService {
  readonly #collections = inject(Collections);
  readonly #sources = inject(ParameterSources);
  readonly #notices = inject(UiUtilsService);
  readonly #texts = inject(TranslateService);
  readonly #dashboards = this.#collections.of(dashboard);
  readonly #widgets = this.#collections.of(widgetDefinition);
  readonly #readings = this.#collections.of(wellnessTransaction);

  get(id: Id): Promise<Dashboard> {
    return this.#dashboards.get(id, [], true);
  }
  /** The dashboard of that name, for "mobile", "tab", "web" or "bigscreen". */
  async getBoard(enterpriseId: Id, name: string, device: string): Promise<Board | undefined> {
    const query: QueryPart[] = [of(enterpriseId), ['name', name], ['device', device]];
    return (await this.#dashboards.special<Board[]>('board', query, true))[0];
  }
  /** Stores the positions of the widgets, and nothing else. */
  arrange(id: Id, widgets: Dashboard['widgets']): Promise<Pick<Dashboard, 'widgets'>> {
    return this.#dashboards.run('arrange', { widgets }, id);
  }

  getWidgetViewData(id: Id) {
    return this.#widgets.get(id, [], true);
  }
  getwidgetdropData(enterpriseId: Id, search = '') {
    return this.#widgets.pick<Named & { widget_name: string }>([of(enterpriseId), ['search', search]], true);
  }
  reportParametersListData(enterpriseId: Id, tablename?: string, column?: string, displaycolumn?: string, search = '') {
    return this.#sources.values({ tablename, column, displaycolumn }, Number(enterpriseId), search);
  }
  /** `parameters` is "&name=value" for each. It travels as one value, so that no name can clash with a query key. */
  getWidgetResponse(id: Id, parameters: string, device: string, enterpriseId: Id): Promise<WidgetResult[]> {
    const query: QueryPart[] = [['widget_id', id], of(enterpriseId), ['device', device], ['parameters', parameters]];
    return this.#widgets.special('result', [...query, ['language', this.#texts.getCurrentLang()]], true);
  }

  /** The live events that run now. */
  async getActiveEvents(enterpriseId: Id): Promise<(Named & Event)[]> {
    const now = new Date().toISOString();
    const running = {
      start_datetime: { end_date: now, is_time: true },
      end_datetime: { start_date: now, is_time: true },
    };
    const query: QueryPart[] = [of(enterpriseId), ['advSearchString', JSON.stringify(running)]];
    const { rows } = await this.#collections.of(liveEvent).list(query, true);
    return rows
      .filter(({ is_canceled, is_enabled }) => !is_canceled && is_enabled !== false)
      .map((event) => ({ ...event, ID: event._id, NAME: event.event_name }));
  }

  /** A person's whistle records of an event. */
  viewWellnessTrx(enterpriseId: Id, userProfileId: Id, eventId: Id) {
    const query: QueryPart[] = [
      of(enterpriseId),
      ['user_profile_id', userProfileId],
      ['object.iot_event.iot_event_id', eventId],
      ['wellness_element.wellness_element_name', WHISTLES],
      ['sort', '_id$1'],
    ];
    return this.#readings.list(query, true);
  }
  /**
   * Joins a person's whistles of an event with those that the server keeps. It takes no more of them than the cheers there
   * can have earned, and returns what it has then.
   */
  async keepWhistles(
    { enterprise, event }: Required<BoardPlace>,
    join: (kept: WhistleTotals) => WhistleTotals,
  ): Promise<WhistleTotals> {
    const userId = session.me;
    const { rows } = await this.viewWellnessTrx(enterprise.enterprise_id, userId, event.iot_event_id);
    const [record] = rows;
    const kept = countsOf(record);
    const counts = join(kept);
    if (record && isSame(counts, kept)) return kept;
    if (record) return countsOf(await this.editWellnessTrx(record._id, { ...record, ...counts }));
    return countsOf(await this.createReading(WHISTLES, { enterprise, event }, counts));
  }
  /** A reading of the element of that name, taken at an event. */
  async createReading(elementName: string, { enterprise, event }: BoardPlace, values: object, about: object = {}) {
    const [element] = await this.getWellnessName(elementName);
    return this.createHealthElementsTrx({
      enterprise,
      object: { enterprise, iot_event: event, ...about },
      wellness_element: { wellness_element_id: element?.ID },
      ...values,
    });
  }
  editWellnessTrx(id: Id, reading: object) {
    return this.#readings.update(id, reading);
  }
  createHealthElementsTrx(reading: object) {
    return this.#readings.create(reading);
  }
  getWellnessName(name: string) {
    return this.#collections.of(wellnessElement).pick<Named & Partial<WellnessElementRef>>([['search', name]]);
  }
  getWidgetlumoraboardResponse(enterpriseId: Id, tournamentId: Id, eventId: Id, teamId: Id, userId: Id, starId: Id) {
    return this.#readings.list([
      ['object.enterprise.enterprise_id', enterpriseId],
      ['object.tournament.tournament_id', tournamentId],
      ['object.iot_event.iot_event_id', eventId],
      ['object.team.team_id', teamId],
      ['user_profile_id', userId],
      ['object.star_profile.star_profile_id', starId],
      ['wellness_element.wellness_element_name', 'cheers'],
    ]);
  }

  /** Whether the event whose board was opened last still runs. Says so when it has ended. */
  getLumoraDashBoard(): boolean {
    const event = storedObject<{ end_datetime?: string }>(storageKeysEnum.EVENT_INFO);
    if (!event) throw new Error('No event is stored');
    if (!(Date.now() >= Date.parse(event.end_datetime ?? ''))) return true;
    LocalStorageUtils.storeValue(storageKeysEnum.OPEN_TOAST_MESSAGE, 'display');
    this.toastMsgForLumoraDashboardDisplay();
    return false;
  }
  toastMsgForLumoraDashboardDisplay(): void {
    this.#notices.displaytoastMessage('DASHBOARDS.EVENT_ENDED');
  }
}

import { inject, Injectable } from '@angular/core';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import { eventStatsOf, type EventStats } from '../../../domain/sports/statistics/event-stats.ts';
import { participantDisplayName } from '../../../domain/sports/statistics/participant-name.ts';
import type { SportFigures, StatCategory } from '../../../domain/sports/statistics/sport-figures.ts';
import { eventParticipant, type MatchRef } from '../../../domain/sports/tournaments/event-participant.ts';
import { otherEnterpriseParticipant } from '../../../domain/sports/tournaments/invited-enterprise.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { QueryPart } from '../../core/rest/query-text.ts';

/** A team in a match, as the statistics view lists it. */
export interface StatsEntry {
  readonly _id: number;
  readonly iot_event: MatchRef;
  readonly participantDisplayName?: string;
  readonly start_datetime?: string;
  /** An invited enterprise's team: its players have no profiles to keep figures under. */
  readonly disableEventStats?: boolean;
}

/** Figures change while a match runs, so no read here comes from the cache. */
@Injectable({ providedIn: 'root' })
export class EventStatsService {
  readonly #collections = inject(Collections);
  readonly #lookups = inject(RecordLookups);

  async getEventStats(figures: SportFigures, eventId: number, category: StatCategory): Promise<EventStats | undefined> {
    const query: QueryPart[] = [this.#here(), ['tournament_event_id', eventId], ['event_stat_type', category]];
    return (await this.#collections.of(eventStatsOf(figures)).list(query, true)).rows[0];
  }

  /** Refused when somebody has changed the figures since `latest` was read. */
  saveEventStats(figures: SportFigures, record: Partial<EventStats>, latest?: EventStats): Promise<EventStats> {
    const client = this.#collections.of(eventStatsOf(figures));
    return latest ? client.update(latest._id, record, undefined, latest.updatedAt) : client.createFirst(record);
  }

  getFieldNames(eventCollection: string): Promise<{ columns: string[] }> {
    return this.#collections.of(eventStatsOf({ eventCollection })).special('fields');
  }

  /** The teams that take part in a match, with their line-ups. */
  async getEventPartcipantsData(eventId: number) {
    const query: QueryPart[] = [...this.#ofMatch(eventId), ['is_enabled', 'true']];
    return this.#named((await this.#collections.of(eventParticipant).list(query, true)).rows);
  }

  /** The same, followed by the teams that the host has entered for invited enterprises. */
  async entriesOfMatch(eventId: number): Promise<StatsEntry[]> {
    const [own, invited] = await Promise.all([
      this.getEventPartcipantsData(eventId),
      this.#collections.of(otherEnterpriseParticipant).list(this.#ofMatch(eventId), true),
    ]);
    // The record is the host's, which doesn't name the team.
    const visiting = invited.rows.map(({ enterprise: _host, ...entry }) => ({ ...entry, disableEventStats: true }));
    return [...own, ...this.#named(visiting)];
  }

  /** One page of the matches in which a team or a player has figures. */
  entriesPlayed(figures: SportFigures, category: StatCategory, whose: QueryPart, page: number) {
    const query: QueryPart[] = [this.#here(), whose, ['event_stat_type', category], ['skip', page]];
    return this.#collections.of(eventStatsOf(figures)).special<ListReply<StatsEntry>>('played', query, true);
  }

  #named<Entry extends Parameters<typeof participantDisplayName>[0]>(entries: readonly Entry[]) {
    const { enterprise_id } = this.#lookups.getSelcetedEnterpriseObj();
    return entries.map((entry) => ({ ...entry, participantDisplayName: participantDisplayName(entry, enterprise_id) }));
  }
  #here(): QueryPart {
    return ['enterprise.enterprise_id', this.#lookups.getSelcetedEnterpriseObj().enterprise_id];
  }
  #ofMatch(eventId: number): QueryPart[] {
    return [this.#here(), ['iot_event.iot_event_id', eventId]];
  }
}

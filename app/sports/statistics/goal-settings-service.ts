import { inject, Injectable } from '@angular/core';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import type { GoalSetting } from '../../../domain/sports/statistics/goal-setting.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { queryText } from '../../core/rest/query-text.ts';

const PATH = 'api/v1/goalsettings';

@Injectable({ providedIn: 'root' })
export class GoalSettingsService {
  readonly #rest = inject(AuthService);

  Create(body: Partial<GoalSetting>): Promise<GoalSetting> {
    return this.#rest.write<GoalSetting>('POST', `${PATH}/`, body, { adds: true });
  }
  Update(body: Partial<GoalSetting>, id: number): Promise<GoalSetting> {
    return this.#rest.write<GoalSetting>('PUT', `${PATH}/${id}`, body);
  }
  getGoalSettingsData(enterpriseId: number, athleteId: number, coachId?: number): Promise<ListReply<GoalSetting>> {
    const query = queryText([
      ['enterprise.enterprise_id', enterpriseId],
      ['athlete_id', athleteId],
      ['coach_id', coachId],
    ]);
    return this.#rest.read(`${PATH}?${query}`, { fresh: true });
  }
}

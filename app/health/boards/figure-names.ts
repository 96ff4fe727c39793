import { computed, inject, Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { catchError, EMPTY } from 'rxjs';
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import type { DashboardSettings } from '../../../domain/health/board-settings.ts';
import { ConfigOptionsService } from '../../core/configuration/config-options-service.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';

/** What the enterprise calls the board's figures: its own texts, or else the app's keys. */
@Injectable()
export class FigureNames {
  readonly #reply = toSignal(
    inject(ConfigOptionsService)
      .getAll(configOptionNamesEnum.DASHBOARD_SETTINGS, inject(RecordLookups).getSelcetedEnterpriseObj().enterprise_id)
      .pipe(catchError(() => EMPTY)),
  );
  readonly names = computed(() => {
    const settings = this.#reply()?.rows[0]?.configoption_json as Partial<DashboardSettings> | undefined;
    const own = settings?.dashboard_lables;
    return {
      fanMetric: own?.my_fan_metric || 'PLAY_BOARD.MY_FAN_METRIC',
      average: own?.avg_fan_metric || 'PLAY_BOARD.AVERAGE_FAN_METRIC',
      heartRate: own?.user_hr || 'PLAY_BOARD.MY_HEART_RATE',
      teamHeartRate: own?.team_avg_hr || 'PLAY_BOARD.TEAM_HEART_RATE',
    };
  });
}

import { inject } from '@angular/core';
import { LoggerService } from '../../core/logger.ts';
import { Screen } from '../../core/screen.ts';
import { UserService } from '../../core/users/user-service.ts';

/** Gives a function that reads an athlete's career summary in a sport; nothing when none is stored. */
export function careerReader(source: string) {
  const [users, screen, logger] = [inject(UserService), inject(Screen), inject(LoggerService)];
  return async (profileId: number, sport: string, enterpriseId?: number) => {
    try {
      const mobileViewCond = screen.isMobileWindow() ? '&mobileview=true' : '';
      return (await users.getUserSummaryStatsData(profileId, sport, mobileViewCond, enterpriseId)).rows[0];
    } catch (error) {
      logger.setLoggerError(source, 'getUserSummaryStatsData', error);
      throw error;
    }
  };
}

import { ON_OR_OFF, type FirstLookups } from './first-code.ts';

export const sportsLookups: FirstLookups = {
  TEAM_STATUSES: ON_OR_OFF,
  TOURNAMENT_SUBTYPES: ['Men', 'Women', 'Mixed', 'Juniors', 'Seniors'],
  TOURNAMENT_TYPES: ['League', 'Knockout', 'Round robin', 'Friendly', 'Championship'],
};

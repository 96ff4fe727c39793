import { lookups, ON_OR_OFF } from '../engine/lookups/lookups.ts';
import { words } from './lookup-words.ts';

export default lookups('SPORTS', words, {
  TEAM_STATUSES: ON_OR_OFF,
  TOURNAMENT_SUBTYPES: ['Men', 'Women', 'Mixed', 'Juniors', 'Seniors'],
  TOURNAMENT_TYPES: ['League', 'Knockout', 'Round robin', 'Friendly', 'Championship'],
});

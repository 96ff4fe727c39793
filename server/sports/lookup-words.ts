import type { Words } from '../engine/lookups/lookups.ts';

export const words: Words = {
  Men: ['पुरुष वर्ग', 'Masculino'],
  Women: ['महिला वर्ग', 'Femenino'],
  Mixed: ['मिश्रित', 'Mixto'],
  Juniors: ['जूनियर', 'Juveniles'],
  Seniors: ['सीनियर', 'Sénior'],
  League: ['लीग', 'Liga'],
  Knockout: ['नॉकआउट', 'Eliminatoria'],
  'Round robin': ['राउंड रॉबिन', 'Todos contra todos'],
  Friendly: ['मैत्री मैच', 'Amistoso'],
  Championship: ['चैंपियनशिप', 'Campeonato'],
};

import type { Words } from '../engine/lookups/lookups.ts';

export const words: Words = {
  Men: ['पुरुष वर्ग', 'Masculino', 'పురుషులు'],
  Women: ['महिला वर्ग', 'Femenino', 'మహిళలు'],
  Mixed: ['मिश्रित', 'Mixto', 'మిశ్రమ'],
  Juniors: ['जूनियर', 'Juveniles', 'జూనియర్లు'],
  Seniors: ['सीनियर', 'Sénior', 'సీనియర్లు'],
  League: ['लीग', 'Liga', 'లీగ్'],
  Knockout: ['नॉकआउट', 'Eliminatoria', 'నాకౌట్'],
  'Round robin': ['राउंड रॉबिन', 'Todos contra todos', 'రౌండ్ రాబిన్'],
  Friendly: ['मैत्री मैच', 'Amistoso', 'స్నేహపూర్వక మ్యాచ్'],
  Championship: ['चैंपियनशिप', 'Campeonato', 'ఛాంపియన్‌షిప్'],
};

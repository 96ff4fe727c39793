import type { Words } from '../engine/lookups/lookups.ts';

export const words: Words = {
  'E-mail address': ['ईमेल पता', 'Correo electrónico', 'ఇమెయిల్ చిరునామా'],
  Count: ['गिनती', 'Recuento', 'సంఖ్య'],
  Sum: ['योग', 'Suma', 'మొత్తం'],
  Average: ['औसत', 'Promedio', 'సగటు'],
  'Big screen': ['बड़ी स्क्रीन', 'Pantalla grande', 'పెద్ద స్క్రీన్'],
  'From the end of the last run': [
    'पिछली बार के समापन से',
    'Desde el final de la última ejecución',
    'చివరి రన్ ముగింపు నుండి',
  ],
  'From the start of the last run': [
    'पिछली बार की शुरुआत से',
    'Desde el inicio de la última ejecución',
    'చివరి రన్ ప్రారంభం నుండి',
  ],
};

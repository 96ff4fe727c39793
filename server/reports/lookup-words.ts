import type { Words } from '../engine/lookups/lookups.ts';

export const words: Words = {
  'E-mail address': ['ईमेल पता', 'Correo electrónico'],
  Count: ['गिनती', 'Recuento'],
  Sum: ['योग', 'Suma'],
  Average: ['औसत', 'Promedio'],
  'Big screen': ['बड़ी स्क्रीन', 'Pantalla grande'],
  'From the end of the last run': ['पिछली बार के समापन से', 'Desde el final de la última ejecución'],
  'From the start of the last run': ['पिछली बार की शुरुआत से', 'Desde el inicio de la última ejecución'],
};

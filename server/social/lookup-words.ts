import type { Words } from '../engine/lookups/lookups.ts';

export const words: Words = {
  Video: ['वीडियो', 'Vídeo'],
  Audio: ['ऑडियो', 'Audio'],
  Sending: ['भेजा जा रहा है', 'Enviando'],
  Suggestion: ['सुझाव', 'Sugerencia'],
  Problem: ['समस्या', 'Problema'],
  Complaint: ['शिकायत', 'Queja'],
  Praise: ['प्रशंसा', 'Elogio'],
  Spam: ['स्पैम', 'Spam'],
  'Offensive language': ['अपमानजनक भाषा', 'Lenguaje ofensivo'],
  Harassment: ['उत्पीड़न', 'Acoso'],
  'False information': ['गलत जानकारी', 'Información falsa'],
  Violence: ['हिंसा', 'Violencia'],
  Copyright: ['कॉपीराइट', 'Derechos de autor'],
  'Fake account': ['नकली खाता', 'Cuenta falsa'],
  'Inappropriate content': ['अनुचित सामग्री', 'Contenido inapropiado'],
};

import type { Words } from '../engine/lookups/lookups.ts';

export const words: Words = {
  Video: ['वीडियो', 'Vídeo', 'వీడియో'],
  Audio: ['ऑडियो', 'Audio', 'ఆడియో'],
  Sending: ['भेजा जा रहा है', 'Enviando', 'పంపుతోంది'],
  Suggestion: ['सुझाव', 'Sugerencia', 'సూచన'],
  Problem: ['समस्या', 'Problema', 'సమస్య'],
  Complaint: ['शिकायत', 'Queja', 'ఫిర్యాదు'],
  Praise: ['प्रशंसा', 'Elogio', 'ప్రశంస'],
  Spam: ['स्पैम', 'Spam', 'స్పామ్'],
  'Offensive language': ['अपमानजनक भाषा', 'Lenguaje ofensivo', 'అభ్యంతరకర భాష'],
  Harassment: ['उत्पीड़न', 'Acoso', 'వేధింపు'],
  'False information': ['गलत जानकारी', 'Información falsa', 'తప్పుడు సమాచారం'],
  Violence: ['हिंसा', 'Violencia', 'హింస'],
  Copyright: ['कॉपीराइट', 'Derechos de autor', 'కాపీరైట్'],
  'Fake account': ['नकली खाता', 'Cuenta falsa', 'నకిలీ ఖాతా'],
  'Inappropriate content': ['अनुचित सामग्री', 'Contenido inapropiado', 'అనుచిత కంటెంట్'],
};

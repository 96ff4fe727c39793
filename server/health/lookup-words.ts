import type { Words } from '../engine/lookups/lookups.ts';

export const words: Words = {
  Manual: ['मैन्युअल', 'Manual'],
  Automated: ['स्वचालित', 'Automático'],
  Imported: ['आयातित', 'Importado'],
  Activity: ['गतिविधि', 'Actividad'],
  'Vital signs': ['जीवन संकेत', 'Signos vitales'],
  Sleep: ['नींद', 'Sueño'],
  Nutrition: ['पोषण', 'Nutrición'],
  'Body measurements': ['शारीरिक माप', 'Medidas corporales'],
};

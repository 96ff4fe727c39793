import type { Words } from '../engine/lookups/lookups.ts';

export const words: Words = {
  Manual: ['मैन्युअल', 'Manual', 'మాన్యువల్'],
  Automated: ['स्वचालित', 'Automático', 'ఆటోమేటిక్'],
  Imported: ['आयातित', 'Importado', 'దిగుమతి అయింది'],
  Activity: ['गतिविधि', 'Actividad', 'కార్యకలాపం'],
  'Vital signs': ['जीवन संकेत', 'Signos vitales', 'ప్రాణ సూచికలు'],
  Sleep: ['नींद', 'Sueño', 'నిద్ర'],
  Nutrition: ['पोषण', 'Nutrición', 'పోషణ'],
  'Body measurements': ['शारीरिक माप', 'Medidas corporales', 'శరీర కొలతలు'],
};

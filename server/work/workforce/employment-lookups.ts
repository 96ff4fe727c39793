import { lookups, type Words } from '../../engine/lookups/lookups.ts';

const words: Words = {
  'Inactivated by mistake': ['गलती से निष्क्रिय किया गया', 'Desactivación por error', 'పొరపాటున ఇన్‌యాక్టివ్ చేశారు'],
  'Back in the earlier position': ['पिछले पद पर वापसी', 'Vuelta al puesto anterior', 'మునుపటి హోదాలోకి తిరిగి వచ్చారు'],
  Promotion: ['पदोन्नति', 'Ascenso', 'పదోన్నతి'],
  'Moved to another department': ['दूसरे विभाग में तबादला', 'Cambio de departamento', 'మరో విభాగానికి మారారు'],
  'Long leave': ['लंबा अवकाश', 'Excedencia', 'దీర్ఘ సెలవు'],
  'Employment ended': ['नौकरी समाप्त', 'Fin de la relación laboral', 'ఉద్యోగం ముగిసింది'],
};

export default lookups('WORK', words, {
  REASONS_EMPLOYMENT_ACTIVATE: ['Inactivated by mistake', 'Back in the earlier position', 'Other'],
  REASONS_EMPLOYMENT_INACTIVATE: [
    'Promotion',
    'Moved to another department',
    'Long leave',
    'Employment ended',
    'Other',
  ],
});

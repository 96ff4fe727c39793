import { lookups, type Words } from '../../engine/lookups/lookups.ts';

const words: Words = {
  'Back from leave': ['अवकाश से वापसी', 'Vuelta de una excedencia', 'సెలవు నుండి తిరిగి వచ్చారు'],
  Rehired: ['फिर से नियुक्त', 'Readmisión', 'మళ్లీ నియమించారు'],
  'Back in the earlier position': ['पिछले पद पर वापसी', 'Vuelta al puesto anterior', 'మునుపటి హోదాలోకి తిరిగి వచ్చారు'],
  Promotion: ['पदोन्नति', 'Ascenso', 'పదోన్నతి'],
  'Moved to another department': ['दूसरे विभाग में तबादला', 'Cambio de departamento', 'మరో విభాగానికి మారారు'],
  'Long leave': ['लंबा अवकाश', 'Excedencia', 'దీర్ఘ సెలవు'],
  'Employment ended': ['नौकरी समाप्त', 'Fin de la relación laboral', 'ఉద్యోగం ముగిసింది'],
};

export default lookups('WORK', words, {
  REASONS_EMPLOYMENT_ACTIVATE: ['Back from leave', 'Rehired', 'Back in the earlier position', 'Other'],
  REASONS_EMPLOYMENT_INACTIVATE: [
    'Promotion',
    'Moved to another department',
    'Long leave',
    'Employment ended',
    'Other',
  ],
});

import { lookups, type Words } from '../../engine/lookups/lookups.ts';

const words: Words = {
  'Back from leave': ['अवकाश से वापसी', 'Vuelta de una excedencia'],
  Rehired: ['फिर से नियुक्त', 'Readmisión'],
  'Back in the earlier position': ['पिछले पद पर वापसी', 'Vuelta al puesto anterior'],
  Promotion: ['पदोन्नति', 'Ascenso'],
  'Moved to another department': ['दूसरे विभाग में तबादला', 'Cambio de departamento'],
  'Long leave': ['लंबा अवकाश', 'Excedencia'],
  'Employment ended': ['नौकरी समाप्त', 'Fin de la relación laboral'],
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

import type { Words } from '../engine/lookups/lookups.ts';

export const words: Words = {
  'Other address': ['अन्य पता', 'Otra dirección'],
  'Bad weather': ['खराब मौसम', 'Mal tiempo'],
  'Too few participants': ['बहुत कम प्रतिभागी', 'Muy pocos participantes'],
  'Organizer not available': ['आयोजक उपलब्ध नहीं', 'Organizador no disponible'],
  'High demand': ['अधिक माँग', 'Mucha demanda'],
  'More to discuss': ['और चर्चा बाकी', 'Queda por hablar'],
  'Request of participants': ['प्रतिभागियों का अनुरोध', 'Petición de los participantes'],
};

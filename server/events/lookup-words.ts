import type { Words } from '../engine/lookups/lookups.ts';

export const words: Words = {
  'Other address': ['अन्य पता', 'Otra dirección', 'మరో చిరునామా'],
  'Bad weather': ['खराब मौसम', 'Mal tiempo', 'ప్రతికూల వాతావరణం'],
  'Too few participants': ['बहुत कम प्रतिभागी', 'Muy pocos participantes', 'పాల్గొనేవారు తక్కువ'],
  'Organizer not available': ['आयोजक उपलब्ध नहीं', 'Organizador no disponible', 'నిర్వాహకులు అందుబాటులో లేరు'],
};

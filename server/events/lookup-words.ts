import type { Words } from '../engine/lookups/lookups.ts';

export const words: Words = {
  'Other address': ['अन्य पता', 'Otra dirección', 'మరో చిరునామా'],
  'Bad weather': ['खराब मौसम', 'Mal tiempo', 'ప్రతికూల వాతావరణం'],
  'Too few participants': ['बहुत कम प्रतिभागी', 'Muy pocos participantes', 'పాల్గొనేవారు తక్కువ'],
  'Organizer not available': ['आयोजक उपलब्ध नहीं', 'Organizador no disponible', 'నిర్వాహకులు అందుబాటులో లేరు'],
  'High demand': ['अधिक माँग', 'Mucha demanda', 'ఎక్కువ డిమాండ్'],
  'More to discuss': ['और चर्चा बाकी', 'Queda por hablar', 'ఇంకా చర్చించాలి'],
  'Request of participants': ['प्रतिभागियों का अनुरोध', 'Petición de los participantes', 'పాల్గొనేవారి అభ్యర్థన'],
};

import { facility } from '../../../domain/facilities/sites/facility.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { addWalk, RIGHT, WELCOME, WRONG, type Walk } from './sample-walks.ts';

const WALKS: Readonly<Record<string, Walk>> = {
  Library: {
    screens: [
      [
        WELCOME,
        ['Welcome to the library', 'पुस्तकालय में स्वागत है', 'Bienvenidos a la biblioteca', 'గ్రంథాలయానికి స్వాగతం'],
        [
          'It began with one shelf of books that the first teachers brought from home.',
          'इसकी शुरुआत किताबों की एक अलमारी से हुई, जो पहले शिक्षक घर से लाए थे।',
          'Empezó con un estante de libros que los primeros profesores trajeron de casa.',
          'మొదటి ఉపాధ్యాయులు ఇంటి నుండి తెచ్చిన ఒక అర పుస్తకాలతో ఇది మొదలైంది.',
        ],
      ],
      [
        RIGHT,
        ['Twelve thousand books', 'बारह हज़ार किताबें', 'Doce mil libros', 'పన్నెండు వేల పుస్తకాలు'],
        [
          'Side by side they would reach almost once around the running track.',
          'साथ-साथ रखने पर वे दौड़ के ट्रैक का लगभग एक चक्कर पूरा कर लेंगी।',
          'Uno junto a otro, casi darían la vuelta a la pista de atletismo.',
          'పక్కపక్కన పెడితే అవి దాదాపు రన్నింగ్ ట్రాక్ చుట్టూ ఒకసారి వస్తాయి.',
        ],
      ],
      WRONG,
    ],
    question: [
      'How many books stand here today?',
      'आज यहाँ कितनी किताबें हैं?',
      '¿Cuántos libros hay hoy aquí?',
      'ఈరోజు ఇక్కడ ఎన్ని పుస్తకాలు ఉన్నాయి?',
    ],
    answers: ['12,000', '3,000'],
  },
  'Test lab': {
    screens: [
      [
        WELCOME,
        [
          'Welcome to the test lab',
          'परीक्षण प्रयोगशाला में स्वागत है',
          'Bienvenidos al laboratorio de ensayos',
          'టెస్ట్ ల్యాబ్‌కు స్వాగతం',
        ],
        [
          'Every new part is tried here before it leaves the site.',
          'हर नया पुर्ज़ा बाहर जाने से पहले यहाँ परखा जाता है।',
          'Cada pieza nueva se prueba aquí antes de salir de la planta.',
          'ప్రతి కొత్త విడిభాగాన్ని బయటకు పంపే ముందు ఇక్కడ పరీక్షిస్తారు.',
        ],
      ],
      [
        RIGHT,
        ['Three days and nights', 'तीन दिन और तीन रातें', 'Tres días con sus noches', 'మూడు పగళ్లు, మూడు రాత్రులు'],
        [
          'The rig repeats a year of wear in that time.',
          'इतने समय में मशीन एक साल की घिसाई दोहरा देती है।',
          'En ese tiempo el banco reproduce un año de desgaste.',
          'అంత సమయంలో యంత్రం ఒక సంవత్సరపు అరుగుదలను చూపుతుంది.',
        ],
      ],
      WRONG,
    ],
    question: [
      'How many hours does a test run?',
      'एक परीक्षण कितने घंटे चलता है?',
      '¿Cuántas horas dura un ensayo?',
      'ఒక పరీక్ష ఎన్ని గంటలు జరుగుతుంది?',
    ],
    answers: ['72', '8'],
  },
};

export default seed('spotlights', 29, async (seeding) => {
  for (const place of await seeding.work.records.find(facility, { path: 'facility_name', is: Object.keys(WALKS) }))
    await addWalk(place, WALKS[place.facility_name]!, seeding);
});

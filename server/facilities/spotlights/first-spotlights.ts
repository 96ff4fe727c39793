import { facility } from '../../../domain/facilities/sites/facility.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { addWalk, RIGHT, WELCOME, WRONG, type Walk } from './sample-walks.ts';

const WALKS: Readonly<Record<string, Walk>> = {
  Library: {
    screens: [
      [
        WELCOME,
        ['Welcome to the library', 'पुस्तकालय में स्वागत है', 'Bienvenidos a la biblioteca'],
        [
          'It began with one shelf of books that the first teachers brought from home.',
          'इसकी शुरुआत किताबों की एक अलमारी से हुई, जो पहले शिक्षक घर से लाए थे।',
          'Empezó con un estante de libros que los primeros profesores trajeron de casa.',
        ],
      ],
      [
        RIGHT,
        ['Twelve thousand books', 'बारह हज़ार किताबें', 'Doce mil libros'],
        [
          'Side by side they would reach almost once around the running track.',
          'साथ-साथ रखने पर वे दौड़ के ट्रैक का लगभग एक चक्कर पूरा कर लेंगी।',
          'Uno junto a otro, casi darían la vuelta a la pista de atletismo.',
        ],
      ],
      WRONG,
    ],
    question: ['How many books stand here today?', 'आज यहाँ कितनी किताबें हैं?', '¿Cuántos libros hay hoy aquí?'],
    answers: ['12,000', '3,000'],
  },
  'Test lab': {
    screens: [
      [
        WELCOME,
        ['Welcome to the test lab', 'परीक्षण प्रयोगशाला में स्वागत है', 'Bienvenidos al laboratorio de ensayos'],
        [
          'Every new part is tried here before it leaves the site.',
          'हर नया पुर्ज़ा बाहर जाने से पहले यहाँ परखा जाता है।',
          'Cada pieza nueva se prueba aquí antes de salir de la planta.',
        ],
      ],
      [
        RIGHT,
        ['Three days and nights', 'तीन दिन और तीन रातें', 'Tres días con sus noches'],
        [
          'The rig repeats a year of wear in that time.',
          'इतने समय में मशीन एक साल की घिसाई दोहरा देती है।',
          'En ese tiempo el banco reproduce un año de desgaste.',
        ],
      ],
      WRONG,
    ],
    question: ['How many hours does a test run?', 'एक परीक्षण कितने घंटे चलता है?', '¿Cuántas horas dura un ensayo?'],
    answers: ['72', '8'],
  },
};

export default seed('spotlights', 29, async (seeding) => {
  for (const place of await seeding.work.records.find(facility, { path: 'facility_name', is: Object.keys(WALKS) }))
    await addWalk(place, WALKS[place.facility_name]!, seeding);
});

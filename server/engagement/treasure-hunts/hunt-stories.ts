import type { Scene } from '../../admin/tenants/scenes.ts';

/** English, then the other languages where the sample has translations. */
export type Words = readonly [en: string, hd?: string, sp?: string, te?: string];

export interface ClueStory {
  /** The facility's code. */
  readonly at: string;
  readonly name: Words;
  readonly riddle: Words;
  readonly hint: Words;
  readonly key: string;
  readonly scene?: Scene;
}

export interface HuntStory {
  readonly enterprise: number;
  readonly name: Words;
  readonly about: Words;
  readonly by: string;
  /** The first and the last day, counted from the first start. */
  readonly days: readonly [number, number];
  readonly scene: Scene;
  readonly clues: readonly ClueStory[];
  /** A player's account, the seconds taken for each clue, and how many were reached unless all. */
  readonly runs: readonly (readonly [account: string, pace: number, reached?: number])[];
}

/** Every key follows from its hint, so that the samples can be played away from the place. */
export const HUNTS: readonly HuntStory[] = [
  {
    enterprise: 1,
    name: ['The founders’ trail', 'संस्थापकों की राह', 'La ruta de los fundadores', 'వ్యవస్థాపకుల బాట'],
    about: [
      'Four places, four numbers. Go there with your phone, or work out the number and type it as the key.',
      'चार जगहें, चार संख्याएँ। फ़ोन लेकर वहाँ जाएँ, या संख्या पता करके उसे कोड के रूप में लिखें।',
      'Cuatro lugares, cuatro números. Ve allí con tu teléfono, o averigua el número y escríbelo como clave.',
      'నాలుగు ప్రదేశాలు, నాలుగు సంఖ్యలు. ఫోన్‌తో అక్కడికి వెళ్లండి లేదా సంఖ్యను కనుగొని దాన్ని కోడ్‌గా టైప్ చేయండి.',
    ],
    by: 'ridge.admin',
    days: [-6, 90],
    scene: 'map',
    clues: [
      {
        at: 'G02',
        name: ['The quiet room', 'शांत कमरा', 'La sala silenciosa', 'నిశ్శబ్ద గది'],
        riddle: [
          'I hold thousands of stories, sorted from A to Z. How many letters is that?',
          'मेरे पास हज़ारों कहानियाँ हैं, A से Z तक सजी हुई। ये कितने अक्षर हुए?',
          'Guardo miles de historias, ordenadas de la A a la Z, sin la Ñ. ¿Cuántas letras son?',
          'నా దగ్గర వేల కథలు ఉన్నాయి, ఇంగ్లీషు A నుండి Z వరకు అమర్చినవి. మొత్తం ఎన్ని అక్షరాలు?',
        ],
        hint: [
          'The library. Twice thirteen.',
          'पुस्तकालय। तेरह का दोगुना।',
          'La biblioteca. Dos veces trece.',
          'గ్రంథాలయం. పదమూడుకు రెట్టింపు.',
        ],
        key: '26',
        scene: 'books',
      },
      {
        at: 'G03',
        name: ['Under the hoops', 'रिंग के नीचे', 'Bajo los aros', 'బాస్కెట్‌ల కింద'],
        riddle: [
          'Shoes squeak on my floor. How many players of one basketball team stand on it?',
          'मेरे फ़र्श पर जूते चरमराते हैं। बास्केटबॉल की एक टीम के कितने खिलाड़ी उस पर उतरते हैं?',
          'Las zapatillas chirrían en mi suelo. ¿Cuántos jugadores de un equipo de baloncesto lo pisan?',
          'నా నేలపై బూట్లు కీచుమంటాయి. ఒక బాస్కెట్‌బాల్ జట్టు నుండి ఎంత మంది దానిపై ఆడతారు?',
        ],
        hint: [
          'The gymnasium. Count the fingers of one hand.',
          'व्यायामशाला। एक हाथ की उँगलियाँ गिनें।',
          'El gimnasio. Cuenta los dedos de una mano.',
          'వ్యాయామశాల. ఒక చేతి వేళ్లను లెక్కించండి.',
        ],
        key: '5',
        scene: 'match',
      },
      {
        at: 'G01',
        name: ['Black and white', 'काला और सफ़ेद', 'Blanco y negro', 'నలుపు, తెలుపు'],
        riddle: [
          'I stand beside the stage, and none of my keys opens a door. How many do I have?',
          'मैं मंच के पास खड़ा हूँ, और मेरी कोई कुंजी दरवाज़ा नहीं खोलती। मेरे पास कितनी हैं?',
          'Estoy junto al escenario y mis teclas no escriben nada. ¿Cuántas tengo?',
          'నేను వేదిక పక్కన ఉంటాను, నా కీలు ఏవీ తలుపు తెరవవు. నాకు ఎన్ని కీలు ఉన్నాయి?',
        ],
        hint: [
          'The piano in the main hall: 52 white and 36 black.',
          'मुख्य सभागार का पियानो: 52 सफ़ेद और 36 काली।',
          'El piano del salón de actos: 52 blancas y 36 negras.',
          'ప్రధాన హాలులోని పియానో: 52 తెల్లవి, 36 నల్లవి.',
        ],
        key: '88',
        scene: 'people',
      },
      {
        at: 'TRACK',
        name: ['The last lap', 'आख़िरी चक्कर', 'La última vuelta', 'చివరి ల్యాప్'],
        riddle: [
          'Run all my length and you end where you began. How many metres was that?',
          'मेरी पूरी लंबाई दौड़ो और वहीं पहुँचोगे जहाँ से चले थे। कितने मीटर हुए?',
          'Recórreme entera y acabarás donde empezaste. ¿Cuántos metros son?',
          'నా పొడవంతా పరుగెత్తితే మొదలుపెట్టిన చోటికే చేరతారు. ఎన్ని మీటర్లు?',
        ],
        hint: [
          'The running track. Four sprints of a hundred.',
          'दौड़ का ट्रैक। सौ-सौ की चार दौड़ें।',
          'La pista de atletismo. Cuatro carreras de cien.',
          'రన్నింగ్ ట్రాక్. వంద మీటర్ల నాలుగు పరుగులు.',
        ],
        key: '400',
        scene: 'track',
      },
    ],
    runs: [
      ['ridge.athlete', 131],
      ['hana.sato', 187],
      ['leo.martins', 164],
      ['isla.murray', 242],
      ['chloe.dubois', 205, 2],
    ],
  },
  {
    enterprise: 1,
    name: ['Science week hunt'],
    about: ['A short hunt through the first floor, for the lunch breaks of science week.'],
    by: 'ridge.coach',
    days: [21, 26],
    scene: 'workshop',
    clues: [
      {
        at: 'F01',
        name: ['Bubbles'],
        riddle: ['Goggles on! At how many degrees Celsius does water boil here?'],
        hint: ['The science lab. Ten times ten.'],
        key: '100',
      },
      {
        at: 'F02',
        name: ['Ones and zeros'],
        riddle: ['My mice never squeak. How many bits make a byte?'],
        hint: ['The computer lab. As many as a spider has legs.'],
        key: '8',
      },
      {
        at: 'F05',
        name: ['The rainbow'],
        riddle: ['Mix blue and yellow on my easels. What do you get?'],
        hint: ['The art studio. Look at the grass.'],
        key: 'green',
      },
    ],
    runs: [],
  },
  {
    enterprise: 1,
    name: ['First-day hunt'],
    about: ['New pupils find the two places that they will need most.'],
    by: 'ridge.office',
    days: [-60, -58],
    scene: 'fair',
    clues: [
      {
        at: 'G00',
        name: ['Lost and found'],
        riddle: ['Every visitor stops at my desk first. What am I called?'],
        hint: ['It rhymes with "exception".'],
        key: 'reception',
      },
      {
        at: 'G05',
        name: ['Follow your nose'],
        riddle: ['I am loudest at noon. Which meal do I serve?'],
        hint: ['The cafeteria, between breakfast and dinner.'],
        key: 'lunch',
      },
    ],
    runs: [
      ['ridge.member', 148],
      ['hana.sato', 176],
    ],
  },
  {
    enterprise: 3,
    name: ['Know your site'],
    about: ['Three stops that every new colleague should find without asking.'],
    by: 'harbour.admin',
    days: [-12, 90],
    scene: 'quay',
    clues: [
      {
        at: 'G04',
        name: ['The green cross'],
        riddle: ['Plasters live here. Which emergency number is on my door?'],
        hint: ['The first aid room. One more than 111.'],
        key: '112',
      },
      {
        at: 'F01',
        name: ['Shaken, not sold'],
        riddle: ['Parts suffer here for three days and nights. How many hours is that?'],
        hint: ['The test lab. Three times 24.'],
        key: '72',
        scene: 'workshop',
      },
      {
        at: 'F00',
        name: ['The real meeting room'],
        riddle: ['Most decisions are made beside my machine. What does it brew?'],
        hint: ['The corner on the first floor is named after it.'],
        key: 'coffee',
      },
    ],
    runs: [['demo.user', 212]],
  },
];

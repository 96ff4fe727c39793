/*
 * Holds the wording and features of the demo campuses as plain data keyed by facility code, apart
 * from where things stand or how they are stored. A shared set of places is spread into one story
 * for a school and one for a company, so both describe the same building under different names.
 * Each place names a type word, which leads to a code, an icon, a colour and the uses that type
 * allows. The campus seed picks one story per enterprise, looks up a place by its code and turns
 * the entry into a facility record, so the codes must agree with those of the campus layout.
 */
import type { LatLng } from '../../../../domain/facilities/sites/floor-files.ts';
import type { Scene } from '../../../admin/tenants/scenes.ts';

/** The north-west corner of each demo enterprise's building. */
export const ORIGINS: Readonly<Record<number, LatLng>> = {
  1: [12.9763, 77.5929],
  2: [12.3127, 76.6358],
  3: [53.5408, 9.9935],
  4: [43.6431, -79.4025],
};

/**
 * The seed turns these words into flags on the facility type: 'special' sets is_special, 'events'
 * sets is_events_enabled and 'reserved' sets is_transactable. A type with 'events' or 'reserved'
 * also gives its facilities the reservation time limits.
 */
type Use = 'special' | 'events' | 'reserved';
/**
 * The seed unpacks this by position, so the order matters: three fixed strings, then any number of
 * uses. An Office has no uses at all, and a Hall has two.
 */
type TypeStory = readonly [code: string, icon: string, colour: string, ...uses: Use[]];

/**
 * The key is both the display name of the type and part of its stored name: Hall with code L30
 * becomes 'L30-Hall'. The icon is also the key by which the seed finds the icon's name in ICONS,
 * and it serves for places of this type that set no icon of their own.
 */
export const TYPES = {
  Building: ['L10', 'fa-building', '#334155'],
  Floor: ['L20', 'fa-layer-group', '#475569'],
  Hall: ['L30', 'fa-masks-theater', '#6d28d9', 'events', 'reserved'],
  Room: ['L31', 'fa-chalkboard-user', '#0369a1', 'events', 'reserved'],
  Laboratory: ['L32', 'fa-flask', '#1d4ed8', 'events', 'reserved'],
  'Meeting room': ['L33', 'fa-people-group', '#be185d', 'reserved'],
  Office: ['L34', 'fa-briefcase', '#57534e'],
  Dining: ['L40', 'fa-utensils', '#15803d', 'events'],
  Lounge: ['L41', 'fa-couch', '#a16207'],
  Grounds: ['L50', 'fa-person-running', '#c2410c', 'events', 'reserved'],
  Gate: ['L51', 'fa-torii-gate', '#0f766e', 'events'],
  Kiosk: ['L52', 'fa-tablet-screen-button', '#4338ca'],
  Staircase: ['L70', 'fa-stairs', '#475569', 'special'],
  Restroom: ['L71', 'fa-restroom', '#0e7490', 'special'],
  'First aid': ['L72', 'fa-kit-medical', '#b91c1c', 'special'],
} as const satisfies Readonly<Record<string, TypeStory>>;
/**
 * Because TYPES uses "as const satisfies" instead of a type annotation, this is the union of its
 * exact keys. With an annotation of Record<string, TypeStory> it would widen to string, and a
 * misspelt type word in a story would compile.
 */
export type TypeWord = keyof typeof TYPES;

/**
 * One place as a story tells it. Position, parent, branch and address are added by the seed, so
 * nothing here depends on which enterprise the place ends up in.
 */
export interface PlaceStory {
  /**
   * The English name does more than label the place: the seed stores it as facility_name and uses
   * it to find a facility that already exists, so it must be unique within a story. After a
   * rename, the old record is no longer found and a second one is added.
   */
  readonly names: readonly [en: string, hd: string, sp: string, te: string];
  /**
   * Decides the flags and the fallback icon, but not the furniture on the floor plan, which comes
   * from the layout's room. G02 is a Library in one story and a Parts store in the other, yet is
   * drawn alike.
   */
  readonly type: TypeWord;
  /**
   * Replaces the icon of the type for this place alone, as with the book on the Library, whose
   * type is Room.
   */
  readonly icon?: string;
  /**
   * Plain sentences without tags, as the seed wraps them in a paragraph element. A place without
   * notes keeps the field undefined.
   */
  readonly notes?: string;
  /**
   * Numbers are stored as strings, so 300 becomes '300'. A new key here also needs a definition in
   * the list in addAttributes, and KIOSK_ID is copied to the record's kiosk_id as well.
   */
  readonly attributes?: Readonly<Record<string, string | number>>;
  /** The first is also its picture. */
  readonly scenes?: readonly Scene[];
  /** By block: the titles and texts of its entries. */
  readonly blocks?: Readonly<Record<string, Readonly<Record<string, string>>>>;
  /** The title of the entry that leads to the place's spotlight screens. */
  readonly spotlight?: string;
}
/** By facility code. */
type Story = Readonly<Record<string, PlaceStory>>;

/**
 * Lets a story line read as type, names and extras. The extras are spread last, so a type or names
 * given there would win over the arguments.
 */
const place = (
  type: TypeWord,
  en: string,
  hd: string,
  sp: string,
  te: string,
  more: Partial<PlaceStory> = {},
): PlaceStory => ({
  type,
  names: [en, hd, sp, te],
  ...more,
});
/**
 * Returns a whole attributes object to spread into the extras. A second attributes key beside it
 * would replace this one instead of merging, which is why the Gymnasium writes out Capacity and
 * Surface together. Without equipment the inner spread adds nothing, so holds(120) gives just
 * Capacity.
 */
const holds = (Capacity: number, Equipment?: string) => ({ attributes: { Capacity, ...(Equipment && { Equipment }) } });

/**
 * Places that read the same in a school and a company. Codes beginning with G lie on the ground
 * floor and those with F on the first, except for GROUND and FIRST, which are the floors
 * themselves.
 */
const ALIKE: Story = {
  MAIN: place('Building', 'Main building', 'मुख्य भवन', 'Edificio principal', 'ప్రధాన భవనం', {
    notes: 'Open on weekdays from 7:30 to 19:00. Visitors sign in at the reception.',
  }),
  GROUND: place('Floor', 'Ground floor', 'भूतल', 'Planta baja', 'కింది అంతస్తు'),
  FIRST: place('Floor', 'First floor', 'पहली मंज़िल', 'Primera planta', 'మొదటి అంతస్తు'),
  'G-SW': place('Staircase', 'West stairs', 'पश्चिमी सीढ़ियाँ', 'Escalera oeste', 'పడమటి మెట్లు'),
  'G-SE': place('Staircase', 'East stairs', 'पूर्वी सीढ़ियाँ', 'Escalera este', 'తూర్పు మెట్లు'),
  'G-WC': place('Restroom', 'Restrooms', 'शौचालय', 'Aseos', 'మరుగుదొడ్లు'),
  'F-SW': place('Staircase', 'West landing', 'पश्चिमी सीढ़ियाँ, ऊपर', 'Rellano oeste', 'పడమటి మెట్లు, పై అంతస్తు'),
  'F-SE': place('Staircase', 'East landing', 'पूर्वी सीढ़ियाँ, ऊपर', 'Rellano este', 'తూర్పు మెట్లు, పై అంతస్తు'),
  'F-WC': place('Restroom', 'Upper restrooms', 'ऊपरी शौचालय', 'Aseos de arriba', 'పై అంతస్తు మరుగుదొడ్లు'),
  G00: place('Office', 'Reception', 'स्वागत कक्ष', 'Recepción', 'రిసెప్షన్', {
    icon: 'fa-circle-info',
    notes: 'Visitor badges, lost property and keys for reserved rooms.',
  }),
  G04: place('First aid', 'First aid', 'प्राथमिक चिकित्सा', 'Enfermería', 'ప్రథమ చికిత్స', {
    notes: 'A nurse is in from 8:00 to 16:00.',
  }),
  KIOSK1: place('Kiosk', 'Lobby kiosk', 'लॉबी कियोस्क', 'Quiosco del vestíbulo', 'లాబీ కియోస్క్', {
    attributes: { KIOSK_ID: 'K-001' },
  }),
  F07: place('Meeting room', 'Meeting room', 'बैठक कक्ष', 'Sala de reuniones', 'సమావేశ గది', {
    ...holds(8, 'Screen, conference phone'),
    notes: 'A quiet room with one long table. Please wipe the board when you leave.',
  }),
};

/**
 * Only this story has a TRACK, and the seed adds the running track just where that key exists. The
 * other codes are not optional: the seed reads them without a check, so a room of the layout with
 * no entry here would fail when its name is read.
 */
export const SCHOOL: Story = {
  ...ALIKE,
  GATE: place('Gate', 'School gate', 'विद्यालय का द्वार', 'Puerta del colegio', 'పాఠశాల గేటు'),
  TRACK: place('Grounds', 'Running track', 'दौड़ का ट्रैक', 'Pista de atletismo', 'రన్నింగ్ ట్రాక్', {
    attributes: { Lanes: 6, Surface: 'Synthetic' },
    notes: 'Four hundred metres, floodlit until 20:00. Spikes of up to 6 mm are allowed.',
    scenes: ['track'],
  }),
  G01: place('Hall', 'Main hall', 'मुख्य सभागार', 'Salón de actos', 'ప్రధాన హాలు', {
    ...holds(300, 'Stage, projector, piano'),
    notes: 'Assemblies, concerts and parents’ evenings take place here.',
    scenes: ['people', 'fair'],
  }),
  G02: place('Room', 'Library', 'पुस्तकालय', 'Biblioteca', 'గ్రంథాలయం', {
    ...holds(40, 'Reading lamps, screen'),
    icon: 'fa-book',
    notes: 'Twelve thousand books, and the quietest desks in the school.',
    scenes: ['books', 'map'],
    blocks: {
      'Using the library': {
        'Opening hours': 'Monday to Friday from 8:00 to 17:00, and on Saturdays before exams.',
        Borrowing: 'Three books at a time, for three weeks each.',
        'A short tour': 'How it began, with a question for you.',
      },
    },
    spotlight: 'A short tour',
  }),
  G03: place('Hall', 'Gymnasium', 'व्यायामशाला', 'Gimnasio', 'వ్యాయామశాల', {
    attributes: { Capacity: 180, Surface: 'Wood' },
    icon: 'fa-basketball',
    notes: 'Marked for basketball, volleyball and badminton.',
    scenes: ['match', 'trophy'],
    blocks: {
      'Before you play': {
        Shoes: 'Indoor shoes with light soles only.',
        Equipment: 'Balls and nets are lent at the reception.',
      },
    },
  }),
  G05: place('Dining', 'Cafeteria', 'भोजनालय', 'Comedor', 'భోజనశాల', {
    ...holds(120),
    notes: 'Lunch is served from 12:00 to 14:00.',
  }),
  F00: place('Lounge', 'Study lounge', 'अध्ययन लाउंज', 'Sala de estudio', 'చదువుకునే గది'),
  F01: place('Laboratory', 'Science lab', 'विज्ञान प्रयोगशाला', 'Laboratorio de ciencias', 'సైన్స్ ల్యాబ్', {
    ...holds(24, 'Fume hood, microscopes'),
    notes: 'Only with a teacher present. Goggles and coats hang by the door.',
    scenes: ['workshop'],
  }),
  F02: place('Laboratory', 'Computer lab', 'कंप्यूटर प्रयोगशाला', 'Aula de informática', 'కంప్యూటర్ ల్యాబ్', {
    ...holds(18, 'Computers, 3D printer'),
    icon: 'fa-computer',
  }),
  F03: place('Room', 'Classroom 1', 'कक्षा 1', 'Aula 1', 'తరగతి గది 1', holds(24, 'Whiteboard')),
  F04: place('Room', 'Classroom 2', 'कक्षा 2', 'Aula 2', 'తరగతి గది 2', holds(24, 'Whiteboard')),
  F05: place('Room', 'Art studio', 'कला कक्ष', 'Taller de arte', 'చిత్రకళా గది', {
    ...holds(24, 'Easels, kiln'),
    icon: 'fa-palette',
  }),
  F06: place('Room', 'Music room', 'संगीत कक्ष', 'Aula de música', 'సంగీత గది', {
    ...holds(36, 'Piano, drums'),
    icon: 'fa-music',
  }),
  F08: place('Room', 'Classroom 3', 'कक्षा 3', 'Aula 3', 'తరగతి గది 3', holds(24, 'Whiteboard, projector')),
  F09: place('Office', 'Staff room', 'शिक्षक कक्ष', 'Sala de profesores', 'ఉపాధ్యాయుల గది'),
};

/**
 * Serves company enterprises and the platform's own. It needs the same room codes as SCHOOL, but
 * may give a code another type: G02 is an Office here, so it can neither be reserved nor host
 * events.
 */
export const COMPANY: Story = {
  ...ALIKE,
  GATE: place('Gate', 'Main gate', 'मुख्य द्वार', 'Puerta principal', 'ప్రధాన గేటు', {
    notes: 'Deliveries and visitors report to the gatehouse.',
    scenes: ['quay'],
  }),
  G01: place('Hall', 'Auditorium', 'सभागार', 'Auditorio', 'ఆడిటోరియం', {
    ...holds(90, 'Stage, projector'),
    scenes: ['people'],
  }),
  G02: place('Office', 'Parts store', 'पुर्ज़ों का भंडार', 'Almacén de piezas', 'విడిభాగాల స్టోర్', { icon: 'fa-warehouse' }),
  G03: place('Hall', 'Sports hall', 'खेल हॉल', 'Pabellón deportivo', 'క్రీడా హాలు', { ...holds(40), icon: 'fa-basketball' }),
  G05: place('Dining', 'Canteen', 'कैंटीन', 'Comedor', 'క్యాంటీన్', {
    ...holds(120),
    blocks: { 'At the counter': { 'Opening hours': 'Breakfast from 6:00, lunch from 11:30 to 14:00.' } },
  }),
  F00: place('Lounge', 'Coffee corner', 'कॉफ़ी कॉर्नर', 'Rincón del café', 'కాఫీ కార్నర్', { icon: 'fa-mug-saucer' }),
  F01: place('Laboratory', 'Test lab', 'परीक्षण प्रयोगशाला', 'Laboratorio de ensayos', 'టెస్ట్ ల్యాబ్', {
    ...holds(12),
    scenes: ['workshop'],
  }),
  F02: place('Office', 'Design office', 'डिज़ाइन कार्यालय', 'Oficina de diseño', 'డిజైన్ కార్యాలయం', { icon: 'fa-computer' }),
  F03: place('Room', 'Training room', 'प्रशिक्षण कक्ष', 'Aula de formación', 'శిక్షణ గది', holds(16, 'Screen, whiteboard')),
  F04: place('Office', 'Sales office', 'बिक्री कार्यालय', 'Oficina de ventas', 'విక్రయాల కార్యాలయం'),
  F05: place(
    'Meeting room',
    'Project room',
    'परियोजना कक्ष',
    'Sala de proyectos',
    'ప్రాజెక్ట్ గది',
    holds(24, 'Plotter, pinboards'),
  ),
  F06: place('Room', 'Briefing room', 'ब्रीफ़िंग कक्ष', 'Sala de instrucciones', 'బ్రీఫింగ్ గది', holds(36, 'Projector')),
  F08: place('Office', 'Accounts office', 'लेखा कार्यालय', 'Contabilidad', 'అకౌంట్స్ కార్యాలయం'),
  F09: place('Meeting room', 'Boardroom', 'बोर्ड कक्ष', 'Sala de juntas', 'బోర్డు సమావేశ గది', holds(8, 'Screen')),
};

/**
 * Repeats names from the stories as plain strings, and no type ties them together, so a renamed
 * place must be renamed here too. The last two are the Telugu names of the company's main gate and
 * canteen, which also appear in English.
 */
export const WITH_BEACON = [
  'Main hall',
  'Running track',
  'Library',
  'Gymnasium',
  'Science lab',
  'Training room',
  'Main gate',
  'Canteen',
  'Lobby kiosk',
  'ప్రధాన గేటు',
  'క్యాంటీన్',
];

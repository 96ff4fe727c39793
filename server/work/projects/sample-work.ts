type Classes = readonly [type: string, category: string, priority: string, severity: string];
/** Days from the first start. */
type Days = readonly [from: number, to?: number];

export interface SampleItem {
  readonly number: string;
  readonly short: string;
  readonly about: string;
  readonly classes: Classes;
  readonly status: string;
  readonly done: number;
  readonly hours: number;
  readonly planned: readonly [from: number, to: number];
  /** The first is in charge. A day ends that person's line. */
  readonly people: readonly (readonly [name: string, share: number, until?: number])[];
  readonly atRisk?: true;
}

export interface SampleProject {
  readonly of: number;
  readonly number: string;
  readonly name: string;
  readonly short: string;
  readonly about: string;
  readonly client: string;
  readonly parent?: string;
  readonly department: string;
  readonly classes: Classes;
  readonly statuses: readonly (readonly [status: string, since: number])[];
  readonly leaders: readonly (readonly [name: string, ...Days])[];
  readonly done: number;
  readonly hours: number;
  readonly rate: number;
  readonly spent: number;
  readonly atRisk?: true;
  readonly tasks: readonly SampleItem[];
  readonly tickets?: readonly SampleItem[];
}

export const PROJECTS: readonly SampleProject[] = [
  {
    of: 3,
    number: 'P-101',
    name: 'Refit of the ferry Anna',
    short: 'Anna refit',
    about: 'New deck, wheelhouse and paint for the oldest ferry of the fleet.',
    client: 'Elbe Ferries',
    department: 'ENGINEERING',
    classes: ['FIXED_PRICE', 'DEVELOPMENT', 'HIGH', 'MODERATE'],
    statuses: [
      ['NEW', -410],
      ['IN_PROGRESS', -400],
      ['COMPLETED', -130],
    ],
    leaders: [['Stefan Vogel', -410, -130]],
    done: 100,
    hours: 620,
    rate: 75,
    spent: 44180,
    tasks: [
      {
        number: 'T-1011',
        short: 'New passenger deck',
        about: 'Take up the old planks, treat the steel and lay the new deck.',
        classes: ['TASK', 'DEVELOPMENT', 'HIGH', 'MODERATE'],
        status: 'COMPLETED',
        done: 100,
        hours: 590,
        planned: [-400, -140],
        people: [
          ['Marco Bianchi', 60, -140],
          ['Emil Torres', 40, -140],
        ],
      },
    ],
  },
  {
    of: 3,
    number: 'P-102',
    name: 'Fleet maintenance',
    short: 'Elbe fleet',
    about: 'Inspections and small repairs for all six ferries.',
    client: 'Elbe Ferries',
    department: 'OPERATIONS',
    classes: ['RETAINER', 'MAINTENANCE', 'MEDIUM', 'MINOR'],
    statuses: [
      ['NEW', -110],
      ['APPROVED', -104],
      ['IN_PROGRESS', -100],
    ],
    leaders: [
      ['Stefan Vogel', -110, -75],
      ['Ingrid Solberg', -75],
    ],
    done: 30,
    hours: 4400,
    rate: 70,
    spent: 26400,
    tasks: [
      {
        number: 'T-1021',
        short: 'Engine inspections',
        about: 'Inspect the engine of each ferry, and change oil and filters.',
        classes: ['TASK', 'TESTING', 'MEDIUM', 'MODERATE'],
        status: 'IN_PROGRESS',
        done: 35,
        hours: 1600,
        planned: [-100, 265],
        people: [
          ['Emil Torres', 50],
          ['Yusuf Demir', 50],
        ],
      },
      {
        number: 'T-1022',
        short: 'Safety equipment',
        about: 'Check life rafts, extinguishers and alarms, and renew their certificates.',
        classes: ['TASK', 'TESTING', 'HIGH', 'MAJOR'],
        status: 'IN_PROGRESS',
        done: 50,
        hours: 900,
        planned: [-95, 90],
        people: [
          ['Kofi Mensah', 60],
          ['Dev Anand', 40],
          ['Marco Bianchi', 20, -70],
        ],
      },
      {
        number: 'T-1023',
        short: 'Planning and reports',
        about: 'Plan the dock days with the client and write the monthly report.',
        classes: ['TASK', 'DOCUMENTATION', 'LOW', 'MINOR'],
        status: 'IN_PROGRESS',
        done: 25,
        hours: 900,
        planned: [-100, 265],
        people: [
          ['Ingrid Solberg', 50],
          ['Lena Hoffmann', 40],
          ['Hanna Keller', 10],
        ],
      },
      {
        number: 'T-1024',
        short: 'Crew and invoicing',
        about: 'Keep shift plans, training records and the monthly invoice up to date.',
        classes: ['TASK', 'SUPPORT', 'LOW', 'MINOR'],
        status: 'IN_PROGRESS',
        done: 25,
        hours: 600,
        planned: [-100, 265],
        people: [
          ['Paula Richter', 25],
          ['Finn Albers', 25],
          ['Helga Winter', 15],
          ['Frieda Lorenz', 15],
          ['Anton Krause', 10],
          ['Oskar Thiel', 10],
        ],
      },
    ],
    tickets: [
      {
        number: 'TK-2001',
        short: 'Bilge pump on Greta',
        about: 'The aft bilge pump trips its fuse after a few minutes.',
        classes: ['INCIDENT', 'HARDWARE', 'HIGH', 'MAJOR'],
        status: 'IN_PROGRESS',
        done: 60,
        hours: 120,
        planned: [-70, 7],
        people: [['Emil Torres', 100]],
        atRisk: true,
      },
      {
        number: 'TK-2002',
        short: 'Ramp light on Anna',
        about: 'Replace the cracked floodlight above the boarding ramp.',
        classes: ['SERVICE_REQUEST', 'FACILITIES', 'LOW', 'MINOR'],
        status: 'RESOLVED',
        done: 100,
        hours: 4,
        planned: [-82, -80],
        people: [['Yusuf Demir', 100, -80]],
      },
    ],
  },
  {
    of: 3,
    number: 'P-103',
    name: 'Crane overhaul',
    short: 'North Quay cranes',
    about: 'Rails, cables and drives of cranes 2 and 3.',
    client: 'North Quay Terminal',
    department: 'ENGINEERING',
    classes: ['TIME_AND_MATERIALS', 'INFRASTRUCTURE', 'URGENT', 'MAJOR'],
    statuses: [
      ['NEW', -90],
      ['IN_PROGRESS', -70],
    ],
    leaders: [['Nadia Brandt', -90]],
    done: 40,
    hours: 2000,
    rate: 85,
    spent: 61250,
    atRisk: true,
    tasks: [
      {
        number: 'T-1031',
        short: 'Rails of crane 2',
        about: 'Survey the rails, replace the worn sections and align them.',
        classes: ['TASK', 'DEVELOPMENT', 'HIGH', 'MAJOR'],
        status: 'IN_PROGRESS',
        done: 70,
        hours: 900,
        planned: [-70, 20],
        people: [
          ['Marco Bianchi', 50],
          ['Emil Torres', 30],
          ['Stefan Vogel', 20],
        ],
        atRisk: true,
      },
      {
        number: 'T-1032',
        short: 'Hoist drives',
        about: 'Specify, order and fit new drives for both hoists.',
        classes: ['IMPROVEMENT', 'DESIGN', 'MEDIUM', 'MODERATE'],
        status: 'IN_PROGRESS',
        done: 20,
        hours: 800,
        planned: [-70, 110],
        people: [
          ['Dev Anand', 60],
          ['Nadia Brandt', 20],
          ['Stefan Vogel', 20],
        ],
      },
    ],
    tickets: [
      {
        number: 'TK-2003',
        short: 'Night access to the quay',
        about: 'The terminal asks to move the rail work to the night shift.',
        classes: ['CHANGE_REQUEST', 'ACCESS', 'MEDIUM', 'MODERATE'],
        status: 'ASSIGNED',
        done: 10,
        hours: 40,
        planned: [-65, 14],
        people: [
          ['Stefan Vogel', 70],
          ['Lena Hoffmann', 30],
        ],
      },
    ],
  },
  {
    of: 3,
    number: 'P-104',
    name: 'Remote monitoring of the cranes',
    short: 'Crane monitoring',
    about: 'Load and wear sensors on the overhauled cranes, read from the control room.',
    client: 'North Quay Terminal',
    parent: 'P-103',
    department: 'IT',
    classes: ['FIXED_PRICE', 'RESEARCH', 'LOW', 'MINOR'],
    statuses: [['NEW', -6]],
    leaders: [['Ingrid Solberg', -6]],
    done: 0,
    hours: 160,
    rate: 90,
    spent: 0,
    tasks: [
      {
        number: 'T-1041',
        short: 'Choose the sensors',
        about: 'Compare three suppliers and try their sensors on crane 2.',
        classes: ['RESEARCH', 'DESIGN', 'LOW', 'MINOR'],
        status: 'NEW',
        done: 0,
        hours: 40,
        planned: [14, 45],
        people: [],
      },
    ],
  },
  {
    of: 1,
    number: 'P-01',
    name: 'Practice nets for the cricket ground',
    short: 'Cricket nets',
    about: 'Four new practice lanes, shared with the academy at weekends.',
    client: 'Hillside Cricket Academy',
    department: 'OPERATIONS',
    classes: ['FIXED_PRICE', 'INFRASTRUCTURE', 'MEDIUM', 'MINOR'],
    statuses: [
      ['NEW', -80],
      ['IN_PROGRESS', -70],
    ],
    leaders: [['Owen Pratt', -80]],
    done: 45,
    hours: 300,
    rate: 600,
    spent: 74000,
    tasks: [
      {
        number: 'T-011',
        short: 'Lay the practice pitches',
        about: 'Level the ground, lay the matting and mark the creases.',
        classes: ['TASK', 'DEVELOPMENT', 'MEDIUM', 'MINOR'],
        status: 'IN_PROGRESS',
        done: 60,
        hours: 220,
        planned: [-70, 25],
        people: [
          ['Clara Bennett', 50],
          ['Daniel Reyes', 30],
          ['Owen Pratt', 20],
        ],
      },
    ],
    tickets: [
      {
        number: 'TK-01',
        short: 'Torn net in lane 2',
        about: 'The side net tore in the storm and lets balls through.',
        classes: ['INCIDENT', 'FACILITIES', 'HIGH', 'MODERATE'],
        status: 'ASSIGNED',
        done: 0,
        hours: 6,
        planned: [-3, 4],
        people: [['Clara Bennett', 100]],
      },
    ],
  },
];

interface SampleRep {
  readonly of: number;
  readonly name: string;
  /** Days are counted from the first start. */
  readonly managers: readonly (readonly [name: string, from: number, to?: number])[];
}

interface SampleDeal {
  readonly name: string;
  readonly about: string;
  readonly type: string;
  readonly stage: string;
  readonly status: string;
  readonly chance: number;
  readonly closesIn: number;
  /** The status of its quote, where one was made. */
  readonly quote?: string;
  readonly lines: readonly (readonly [product: string, quantity: number, price: number, about: string])[];
}

interface SampleAccount {
  readonly of: number;
  readonly name: string;
  readonly short: string;
  readonly about: string;
  readonly type: string;
  readonly industry: string;
  readonly street: string;
  readonly contact: readonly [first: string, last: string, phone: string];
  readonly rep: string;
  readonly parent?: string;
  readonly isLarge?: true;
  readonly hasClosed?: true;
  readonly deals: readonly SampleDeal[];
}

export const SALES_REPS: readonly SampleRep[] = [
  {
    of: 3,
    name: 'Marco Bianchi',
    managers: [
      ['Stefan Vogel', -700, -200],
      ['Nadia Brandt', -199],
    ],
  },
  { of: 3, name: 'Ingrid Solberg', managers: [['Hanna Keller', -420]] },
  { of: 1, name: 'Owen Pratt', managers: [['Rita Vance', -300]] },
];

export const ACCOUNTS: readonly SampleAccount[] = [
  {
    of: 3,
    name: 'Nordlicht Shipping',
    short: 'Nordlicht',
    about: 'Eleven coastal freighters on the Baltic routes.',
    type: 'CUSTOMER',
    industry: 'TRANSPORT',
    street: 'Kaistrasse 18',
    contact: ['Birgit', 'Lund', '4055550210'],
    rep: 'Marco Bianchi',
    isLarge: true,
    deals: [
      {
        name: 'Winter docking of three freighters',
        about: 'Hull survey and new coating while the routes are quiet.',
        type: 'MAINTENANCE',
        stage: 'NEGOTIATION',
        status: 'OPEN',
        chance: 75,
        closesIn: 12,
        quote: 'SENT',
        lines: [
          ['Dry dock days', 27, 1450, 'Nine days for each ship.'],
          ['Hull coating', 3, 18200, 'Blasting, primer and two coats.'],
        ],
      },
      {
        name: 'Shore power connections',
        about: 'Lets two ships switch off their engines in port.',
        type: 'PROJECT',
        stage: 'CLOSING',
        status: 'WON',
        chance: 90,
        closesIn: -35,
        quote: 'ACCEPTED',
        lines: [['Shore power unit', 2, 31500, 'Supplied, fitted and certified.']],
      },
    ],
  },
  {
    of: 3,
    name: 'Nordlicht Towage',
    short: 'Towage',
    about: 'The group’s four harbour tugs.',
    type: 'PROSPECT',
    industry: 'TRANSPORT',
    street: 'Kaistrasse 20',
    contact: ['Henrik', 'Moll', '4055550224'],
    rep: 'Marco Bianchi',
    parent: 'Nordlicht Shipping',
    deals: [
      {
        name: 'Service contract for the tugs',
        about: 'They want one yard for all inspections from next year on.',
        type: 'SERVICES',
        stage: 'NEEDS_ANALYSIS',
        status: 'OPEN',
        chance: 25,
        closesIn: 80,
        lines: [['Yearly inspection', 4, 5200, 'Engine, winch and hull of each tug.']],
      },
    ],
  },
  {
    of: 3,
    name: 'Lighthouse Hotels',
    short: 'Lighthouse',
    about: 'Three hotels on the waterfront, each with a jetty.',
    type: 'PROSPECT',
    industry: 'HOSPITALITY',
    street: 'Uferpromenade 2',
    contact: ['Selin', 'Aydin', '4055550247'],
    rep: 'Ingrid Solberg',
    isLarge: true,
    deals: [
      {
        name: 'Floating jetty for guests',
        about: 'To be ready before the summer season.',
        type: 'PROJECT',
        stage: 'PROPOSAL',
        status: 'OPEN',
        chance: 50,
        closesIn: 25,
        quote: 'DRAFT',
        lines: [
          ['Pontoon section', 6, 4300, 'Six metres each, with a larch deck.'],
          ['Installation', 1, 7800, 'Piles, gangway and lighting.'],
        ],
      },
    ],
  },
  {
    of: 3,
    name: 'Deich Fisheries',
    short: 'Deich',
    about: 'Sold its two cutters last autumn.',
    type: 'CUSTOMER',
    industry: 'OTHER',
    street: 'Am Fischmarkt 9',
    contact: ['Uwe', 'Harms', '4055550268'],
    rep: 'Ingrid Solberg',
    hasClosed: true,
    deals: [
      {
        name: 'New net winches',
        about: 'Dropped when the boats were sold.',
        type: 'PRODUCTS',
        stage: 'PROPOSAL',
        status: 'LOST',
        chance: 10,
        closesIn: -90,
        quote: 'EXPIRED',
        lines: [['Hydraulic winch', 2, 9600, 'With controls on deck.']],
      },
    ],
  },
  {
    of: 1,
    name: 'Banyan Software',
    short: 'Banyan',
    about: 'Several parents work there; looks for a sports ground.',
    type: 'PROSPECT',
    industry: 'TECHNOLOGY',
    street: '14 Lake View Road',
    contact: ['Anil', 'Menon', '8055550312'],
    rep: 'Owen Pratt',
    isLarge: true,
    deals: [
      {
        name: 'Company sports day',
        about: 'About 300 people on a Saturday in the holidays.',
        type: 'SERVICES',
        stage: 'PROPOSAL',
        status: 'OPEN',
        chance: 75,
        closesIn: 9,
        quote: 'SENT',
        lines: [
          ['Ground hire', 1, 45000, 'Field, courts and changing rooms for the day.'],
          ['Referees', 6, 2500, 'Our coaches and senior students.'],
        ],
      },
    ],
  },
];
